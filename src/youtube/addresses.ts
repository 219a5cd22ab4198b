const SITE = 'https://www.youtube.com'
const WEB_HOSTS = ['www.youtube.com', 'youtube.com', 'm.youtube.com', 'music.youtube.com']
const SHORT_HOST = 'youtu.be'
const FEED_PATH = '/feeds/videos.xml'

export const CHANNEL_ID = /^UC[\w-]{22}$/
const VIDEO_ID = /^[\w-]{11}$/
const HANDLE = /^@[\p{L}\p{M}\p{N}_.·-]{3,30}$/u

export const channelPageUrl = (channelId: string) => `${SITE}/channel/${channelId}`
export const channelFeedUrl = (channelId: string) => `${SITE}${FEED_PATH}?channel_id=${channelId}`

/** The page of a video, which begins at that time there. */
export function watchUrl(videoId: string, startMs = 0): string {
  const sec = Math.floor(startMs / 1000)
  return `${SITE}/watch?v=${videoId}${sec > 0 ? `&t=${sec}s` : ''}`
}

/** Gives the data that the site's pages and apps are made from. */
export const serviceUrl = (question: string) => `${SITE}/youtubei/v1/${question}?prettyPrint=false`

/** The page that plays a video inside others. It talks to the window of that origin. */
export const embedUrl = (videoId: string, origin: string) =>
  `${SITE}/embed/${videoId}?enablejsapi=1&playsinline=1&rel=0&origin=${encodeURIComponent(origin)}`

/** The same page for a player that begins by itself, with captions and without sound. */
export const captionedUrl = (videoId: string, lang: string) =>
  `${SITE}/embed/${videoId}?autoplay=1&mute=1&playsinline=1&cc_load_policy=1&cc_lang_pref=${lang}`

/** What an address of the site leads to. `path` is that of a channel's page under its name. */
export type YoutubeTarget = { videoId: string } | { channelId: string } | { path: string }

/** The page of a handle, such as "@name", or null for a text that is none. */
export function handleUrl(text: string): string | null {
  const handle = text.trim()
  return HANDLE.test(handle) ? `${SITE}/${encodeURI(handle)}` : null
}

export function youtubeTarget(address: string): YoutubeTarget | null {
  const url = URL.canParse(address) ? new URL(address) : null
  if (!url || !/^https?:$/.test(url.protocol)) return null
  const { hostname, pathname, searchParams } = url
  const [first = '', second = ''] = pathname.slice(1).split('/')
  if (hostname === SHORT_HOST) return videoTarget(first)
  if (!WEB_HOSTS.includes(hostname)) return null
  if (pathname === FEED_PATH) return channelTarget(searchParams.get('channel_id'))
  if (first.startsWith('@')) return { path: `/${first}` }
  switch (first) {
    case 'watch':
      return videoTarget(searchParams.get('v'))
    case 'shorts':
    case 'live':
    case 'embed':
    case 'v':
      return videoTarget(second)
    case 'channel':
      return channelTarget(second)
    case 'c':
    case 'user':
      return second === '' ? null : { path: `/${first}/${second}` }
    default:
      return null
  }
}

const videoTarget = (id: string | null) => (id && VIDEO_ID.test(id) ? { videoId: id } : null)
const channelTarget = (id: string | null) => (id && CHANNEL_ID.test(id) ? { channelId: id } : null)

/** Where the site's players get captions. */
export const CAPTIONS_PATH = '/api/timedtext'

/** The address of a caption track as the site names it; null for one outside the site. */
export function captionsUrl(address: string): string | null {
  const url = URL.canParse(address, SITE) ? new URL(address, SITE) : null
  if (url?.protocol !== 'https:' || !WEB_HOSTS.includes(url.hostname)) return null
  // The first "fmt" counts, and some addresses come with one.
  url.searchParams.set('fmt', 'json3')
  return url.href
}

/** Such addresses answer only with a mark that the site's own player adds. */
export const needsMark = (captionsUrl: string): boolean => {
  const { searchParams } = new URL(captionsUrl)
  return searchParams.get('exp')?.split(',').includes('xpe') === true && !searchParams.get('pot')
}

/** The address that a player has asked for one track, changed to that of another. */
export function sameWay(asked: string, captionsUrl: string): string {
  const url = new URL(asked)
  const wanted = new URL(captionsUrl).searchParams
  for (const name of ['lang', 'kind', 'name']) {
    const value = wanted.get(name)
    if (value) url.searchParams.set(name, value)
    else url.searchParams.delete(name)
  }
  return url.href
}

export function pageUrlOf(target: YoutubeTarget): string {
  if ('videoId' in target) return watchUrl(target.videoId)
  return 'channelId' in target ? channelPageUrl(target.channelId) : SITE + target.path
}

/** The channel whose page or feed lies at the address, or null for every other address. */
export function feedChannelId(address: string): string | null {
  const target = youtubeTarget(address)
  return target && 'channelId' in target ? target.channelId : null
}
