import { ITEM } from '@/core/state/demo-ids'

/** How much of an item was played or read. */
export type DemoProgress = {
  itemKey: string
  /** The current line, and the number of lines in the whole item. */
  cue?: number
  cueTotal?: number
  positionMs?: number
  sentence?: number
  sentenceTotal?: number
  remainingLabel?: string
  remainingClockLabel?: string
}

export const PROGRESS: DemoProgress[] = [
  { itemKey: ITEM.ep128, cue: 86, cueTotal: 228, positionMs: 768_000, remainingLabel: '剩 21 分' },
  { itemKey: ITEM.sento, sentence: 2, sentenceTotal: 18 },
  {
    itemKey: ITEM.tokyoWeek,
    cue: 58,
    cueTotal: 367,
    positionMs: 252_000,
    remainingLabel: '剩 8 分',
  },
  { itemKey: ITEM.ep129, positionMs: 252_000, remainingClockLabel: '−19:28' },
  { itemKey: ITEM.ep57, cue: 142, cueTotal: 231, positionMs: 1_267_000 },
  { itemKey: ITEM.shitamachi2, cue: 168, cueTotal: 402, positionMs: 750_000 },
]
