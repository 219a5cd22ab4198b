import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

// What the translator tells the rest of the app.

export type MtStatus = {
  /** Whether lines are translated at all. */
  enabled: boolean
  provider: string
  model: string
  literal: boolean
  /** Who translated last, where that wasn't the chosen provider. */
  via?: string
}

/** Null until the translator has read its settings. */
export const useMtStatus = createStore<{ status: MtStatus | null }>('mtStatus', () => ({
  status: null,
}))

/** By the line's place in its item. */
export type MtLinesEntry = {
  zh: Readonly<Record<number, string>>
  /** Why a line has no translation. */
  failed: Readonly<Record<number, string>>
  /** The lines that are missing are on their way. */
  isUnderWay?: boolean
}

export type MtLines = Readonly<Record<ItemKey, MtLinesEntry>>

/** The translated lines of the items that pages show, and of the few that were open last. */
export const useMtLines = createStore<{ byItem: MtLines }>('mtLines', () => ({ byItem: {} }))

/** The last few keep their lines without a page, for the one that plays is among them. */
const KEPT_ITEMS = 3

/** Puts the item's lines last, and drops those that have not been needed for longest. */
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
