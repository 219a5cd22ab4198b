// The text keys of sources, items and saved lines. They are primary keys, name files and travel
// between devices: a key that comes out differently one day separates the user from their data.

export type SourceKey = string
export type ItemKey = string
export type LineKey = string

/**
 * The address of a feed in the one form under which it is known: always https, without a login,
 * a fragment or a slash at its end.
 */
export function feedUrlKey(address: string): string {
  try {
    const { host, pathname, search } = new URL(address)
    return `https://${host}${pathname.replace(/\/$/, '')}${search}`
  } catch {
    return address
  }
}

export const sourceKeyOf = (feedUrl: string, podcastGuid?: string | null): SourceKey =>
  podcastGuid ? `podcast:${podcastGuid}` : `rss:${feedUrlKey(feedUrl)}`

// Services that count downloads. A podcast puts their address before that of its audio, often
// several in a row, and changes them at any time.
const TRACKERS = [
  String.raw`dts\.podtrac\.com/redirect\.\w+`,
  String.raw`www\.podtrac\.com/pts/redirect\.\w+`,
  String.raw`chtbl\.com/track/[^/]+`,
  String.raw`pdst\.fm/e`,
  String.raw`op3\.dev/e(?:,[^/]*)?`,
  String.raw`media\.blubrry\.com/[^/]+`,
  String.raw`mgln\.ai/e/[^/]+`,
  String.raw`arttrk\.com/p/[^/]+`,
]
// Only the first of them needs a scheme: "https://pdst.fm/e/chtbl.com/track/1/host/a.mp3".
const LEADING_TRACKERS = new RegExp(`^https?://(?:(?:${TRACKERS.join('|')})/(?:https?://)?)+`)

/** The address of an audio file without what may change while the episode stays the same. */
export const withoutTrackers = (audioUrl: string): string =>
  audioUrl.replace(LEADING_TRACKERS, 'https://').replace(/\?.*/s, '')

export type KeyedFeedItem = {
  guid?: string | null
  audioUrl?: string | null
  link?: string | null
  title?: string | null
  publishedAt?: number | null
}

export function itemKeyOf(sourceKey: SourceKey, item: KeyedFeedItem): ItemKey {
  if (item.guid) return `${sourceKey}#${item.guid}`
  const identity = item.audioUrl ? withoutTrackers(item.audioUrl) : (item.link ?? item.title ?? '')
  return `${sourceKey}#${identity}@${item.publishedAt ?? 0}`
}

/** The id of an item whose feed gives the same one to others. */
export const apartGuid = (guid: string, address: string): string => `${guid} ${address}`

/** The library's key for a clip that has been opened. */
export const clipItemKey = (id: string): ItemKey => `clip:${id}`

/** An excerpt that the user collected. */
export const isClipItem = (key: ItemKey): boolean => key.startsWith('clip:')

/** A chapter of a book, to be read or heard. */
export const isBookItem = (key: ItemKey): boolean => key.startsWith('book:')

/** A line of an article goes by its sentence, a spoken one by its start on the standard timeline. */
export type LinePosition = { sentence: number } | { startMs: number }

export const lineKey = (itemKey: ItemKey, position: LinePosition): LineKey =>
  'sentence' in position ? `${itemKey}:s${position.sentence}` : `${itemKey}:${position.startMs}`

/** The line that a key stands for. */
export function lineOfKey(key: LineKey): { itemKey: ItemKey; position: LinePosition } | null {
  const [, itemKey, kind, place] = /^(.+):(s?)(\d+)$/s.exec(key) ?? []
  if (!itemKey) return null
  const at = Number(place)
  return { itemKey, position: kind ? { sentence: at } : { startMs: at } }
}
