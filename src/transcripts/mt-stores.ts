import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

// The translator's state, for the rest of the app.

export type MtStatus = {
  enabled: boolean
  provider: string
  model: string
  literal: boolean
  /** The provider of the last translation, if it wasn't the chosen one. */
  via?: string
}

/** Null until the translator has loaded its settings. */
export const useMtStatus = createStore<{ status: MtStatus | null }>('mtStatus', () => ({
  status: null,
}))

/** The keys are the lines' indexes in their item. */
export type MtLinesEntry = {
  zh: Readonly<Record<number, string>>
  /** Why a line has no translation. */
  failed: Readonly<Record<number, string>>
  /** Missing lines are being translated. */
  isUnderWay?: boolean
}

export type MtLines = Readonly<Record<ItemKey, MtLinesEntry>>

/** The translated lines of the items on open pages, and of the last few before them. */
export const useMtLines = createStore<{ byItem: MtLines }>('mtLines', () => ({ byItem: {} }))

/** Items that keep their lines without a page. One of them may be playing. */
const KEPT_ITEMS = 3

/** Moves the item's lines to the end, and drops those that haven't been needed for longest. */
export function withLines(
  byItem: MtLines,
  itemKey: ItemKey,
  entry: MtLinesEntry,
  isShown: (other: ItemKey) => boolean,
): MtLines {
  const { [itemKey]: _, ...rest } = byItem
  const others = Object.entries(rest)
  const firstKept = others.length - (KEPT_ITEMS - 1)
  const kept = others.filter(([key], i) => i >= firstKept || isShown(key))
  return { ...Object.fromEntries(kept), [itemKey]: entry }
}
