import { appleIdOf, toUrl } from '@/feeds/link/to-url'
import { xiaoyuzhouTarget } from '@/feeds/link/xiaoyuzhou'
import { handleUrl, youtubeTarget } from '@/youtube/addresses'

const MAX_LENGTH = 2048

/** Of a podcast, or of a video or its channel, on one of the sites that are known for them. */
export const isShowPage = (url: string): boolean =>
  (appleIdOf(url) ?? youtubeTarget(url) ?? xiaoyuzhouTarget(url)) !== null

/**
 * The address in a copied text that most likely leads to a feed. Other web pages are on the
 * clipboard for other reasons, and nobody asked the app to open them.
 */
export function clipboardLink(text: string): string | null {
  const copied = text.trim()
  if (copied.length > MAX_LENGTH) return null
  const url = handleUrl(copied) ?? toUrl(copied)
  if (url === null) return null
  const isFeed =
    /^(feed|podcast|pcast):/i.test(copied) || /(rss|feed|atom|\.xml)([/?#]|$)/i.test(url)
  return isFeed || isShowPage(url) ? url : null
}
