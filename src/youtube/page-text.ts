// What the text of a page of the site says of its channel: a channel's own page or a video's.

const ID = '(UC[\\w-]{22})'
const CHANNEL_IDS = [
  `"externalId":"${ID}"`,
  `<link rel="canonical" href="https://www\\.youtube\\.com/channel/${ID}"`,
  // In the video's own record, whose title may hold braces; the videos beside it have channels too.
  `"videoDetails":\\{(?:"(?:[^"\\\\]|\\\\.)*"|[^{}"])*?"channelId":"${ID}"`,
  `itemprop="channelId" content="${ID}"`,
].map(pattern => new RegExp(pattern))

const AVATAR =
  /<meta property="og:image" content="(https:\/\/yt\d\.(?:ggpht|googleusercontent)\.com\/[^"]+)"/

export function channelIdInPage(page: string): string | null {
  for (const pattern of CHANNEL_IDS) {
    const id = pattern.exec(page)?.[1]
    if (id) return id
  }
  return null
}

/** The channel's picture. A video's page has the video's picture in its place. */
export const avatarInPage = (page: string): string | undefined =>
  page.includes('"externalId"') ? AVATAR.exec(page)?.[1]?.replaceAll('&amp;', '&') : undefined
