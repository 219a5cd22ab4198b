// Finds the channel in the HTML of a channel's or a video's page.

const ID = '(UC[\\w-]{22})'
const CHANNEL_IDS = [
  `"externalId":"${ID}"`,
  `<link rel="canonical" href="https://www\\.youtube\\.com/channel/${ID}"`,
  // Searches only the video's own record, because related videos have channels too. Titles can
  // contain braces.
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

/** Returns the channel's avatar. Ignores video pages, whose og:image is the video's thumbnail. */
export const avatarInPage = (page: string): string | undefined =>
  page.includes('"externalId"') ? AVATAR.exec(page)?.[1]?.replaceAll('&amp;', '&') : undefined
