const SITE = 'https://www.youtube.com'
const WEB_HOSTS = ['www.youtube.com', 'youtube.com', 'm.youtube.com']
const CHANNEL_ID = /^UC[\w-]{22}$/

export const channelPageUrl = (channelId: string) => `${SITE}/channel/${channelId}`
export const watchUrl = (videoId: string) => `${SITE}/watch?v=${videoId}`

/** The channel whose page or feed lies at the address, or null for every other address. */
export function feedChannelId(address: string): string | null {
  if (!URL.canParse(address)) return null
  const { protocol, hostname, pathname, searchParams } = new URL(address)
  if (!/^https?:$/.test(protocol) || !WEB_HOSTS.includes(hostname)) return null
  const id =
    pathname === '/feeds/videos.xml' ? searchParams.get('channel_id') : pathname.split('/')[2]
  const isChannel = pathname === '/feeds/videos.xml' || pathname.startsWith('/channel/')
  return isChannel && id && CHANNEL_ID.test(id) ? id : null
}
