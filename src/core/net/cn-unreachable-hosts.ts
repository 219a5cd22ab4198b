/**
 * The initial list of unreachable hosts, for the app and its server. The app later fetches the
 * server's list.
 */
export const CN_UNREACHABLE_HOSTS: readonly string[] = [
  'anchor.fm',
  'soundcloud.com',
  'archive.org',
  'bbc.co.uk',
  'bbci.co.uk',
]
