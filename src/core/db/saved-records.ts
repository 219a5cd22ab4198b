import type { ItemKey, LineKey } from './keys'

/** A line as the user saved it: everything needed to show it without its item. */
export type SavedLine = {
  v: 1
  key: LineKey
  source: {
    kind: 'podcast' | 'article' | 'local-video' | 'youtube'
    show: string
    episode: string
    episodeKey: ItemKey
  }
  /** On the item's standard timeline. */
  startMs: number
  endMs: number
  /** Index of the line in the transcript; lines of articles have `sentence` instead. */
  index?: number
  sentence?: number
  text: string
  /** Result of the language analysis. */
  analysis: object
  /** The Chinese line. */
  zh?: string
  /** ISO 8601 */
  savedAt: string
  seenAt?: string
}

export type SavedWord = {
  id: string
  lemma: string
  reading: string
  pos: string
  gloss: string
  /** The sentence that the word was saved from, and its position in the item. */
  sentence?: string
  cueIndex?: number
  ms?: number
  /** "local" if saved in this app, otherwise where the browser extension saved it. */
  platform: 'local' | 'youtube' | 'netflix' | 'web'
  episodeId: string
  episodeTitle: string
  /** Missing in words saved by the browser extension. */
  from?: 'app'
  url?: string
  /** The version of the readings (`READINGS`) with which it was last looked up in its sentence. */
  readBy?: number
  /** ISO 8601 */
  savedAt: string
}
