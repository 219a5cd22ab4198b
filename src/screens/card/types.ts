import type { StackedToken } from '@/ui/transcript/tokens'

/** Text, and what is read above it. */
export type InkSegment = { base: string; rt?: string }

/** The explanation in the note box of the paper style. */
export type CardNote = {
  /** What is explained. */
  word?: string
  /** "→ " and the standard form. */
  reading?: string
  /** What is really meant. */
  actually?: string
  body: string
}

/** Everything that a share card shows, in either of its styles. */
export type ShareCardFace = {
  key: string
  /** As it is written. */
  text: string
  words: readonly StackedToken[]
  /** Fixed rows of the paper style. */
  lines?: readonly (readonly StackedToken[])[]
  /** Without footnotes, for the preview while writing. */
  inputWords: readonly StackedToken[]
  /** The rows of the ink style. */
  ink: readonly (readonly InkSegment[])[]
  zh: string
  note: CardNote | null
  inkNote: string
  inkBrand: boolean
  /** Where it comes from, in two lines. */
  source: string
  meta: string
  origin: 'line' | 'proverb' | 'own' | 'work'
}
