/** What the app goes by until its server has told it more. The server begins with them too. */
export const CN_UNREACHABLE_HOSTS: readonly string[] = [
  'anchor.fm',
  'soundcloud.com',
  'archive.org',
  'bbc.co.uk',
  'bbci.co.uk',
]
