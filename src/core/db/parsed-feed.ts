import type { TranscriptLink } from './transcript-link'

/** The title of whatever has none. */
export const UNTITLED = '（无标题）'

/** A feed in the one shape that the app works on, whatever format it came in. */
export type ParsedFeed = {
  kind: 'podcast' | 'site' | 'youtube'
  /** Never empty, as is an item's. */
  title: string
  author?: string
  description: string
  imageUrl?: string
  siteUrl?: string
  /** As the feed writes it: "ja", "ja-JP", "JA_jp". */
  language?: string
  /** The show's own id of the podcast namespace, which outlives its address. */
  podcastGuid?: string
  /** In the order of the document. Of a long feed only the newest are read. */
  items: FeedItem[]
  /** How many the whole feed has, where that is known. */
  total?: number
}

/** Texts are plain. Addresses begin with http:// or https://. */
export type FeedItem = {
  guid?: string
  /** The feed's own id where it gives it to other items too. `guid` then tells them apart. */
  sharedGuid?: string
  title: string
  summary: string
  body?: string
  link?: string
  /** ms since the epoch */
  publishedAt?: number
  durationSec?: number
  audioUrl?: string
  audioType?: string
  imageUrl?: string
  episode?: number
  transcripts: TranscriptLink[]
  /** Only the channel's paying members can watch it. */
  membersOnly?: boolean
}
