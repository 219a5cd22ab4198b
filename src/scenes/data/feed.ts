import type { SpeechCat } from '@/analysis/rules/speech-cats'
import { ITEM } from '@/core/state/demo-ids'

/** A card in the today page's feed. */
export type FeedEntry = {
  itemKey: string
  /** Whether it is from a show that the user isn't subscribed to. */
  recommended: boolean
} & (
  | { look: 'thumb' | 'cover' | 'text' }
  | {
      look: 'quote'
      quote: string
      /** Speech points, with offsets in the quote. */
      points: { start: number; end: number; cat: SpeechCat }[]
      pointCount: number
    }
)

export const FEED: FeedEntry[] = [
  {
    itemKey: ITEM.tonari58,
    recommended: false,
    look: 'quote',
    quote: '「ほんま、名前まで書いたのに。」',
    points: [{ start: 1, end: 4, cat: 'kansai' }],
    pointCount: 38,
  },
  { itemKey: ITEM.ekimae1, recommended: true, look: 'thumb' },
  { itemKey: ITEM.otona212, recommended: true, look: 'cover' },
  { itemKey: ITEM.gyomu, recommended: false, look: 'thumb' },
  { itemKey: ITEM.dokushokai40, recommended: true, look: 'cover' },
  { itemKey: ITEM.veranda, recommended: false, look: 'text' },
]
