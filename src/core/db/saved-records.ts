import type { ItemKey, LineKey } from './keys'

/** A line as the user kept it: everything needed to show it without its item. */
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
  /** The line's place in the transcript; a line of an article has `sentence` instead. */
  index?: number
  sentence?: number
  text: string
  /** What the language analysis found in it. */
  analysis: object
  /** Its Chinese line. */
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
  /** The line in which it was met, with its place in the item. */
  sentence?: string
  cueIndex?: number
  ms?: number
  /** "local" for this app, else where the browser extension met it. */
  platform: 'local' | 'youtube' | 'netflix' | 'web'
  episodeId: string
  episodeTitle: string
  /** Missing in the words of the browser extension. */
  from?: 'app'
  url?: string
  /** By which readings it was last looked up in its sentence: see `READINGS`. */
  readBy?: number
  /** ISO 8601 */
  savedAt: string
}
