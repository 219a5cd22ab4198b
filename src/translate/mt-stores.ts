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
}

/** The translated lines of the few items that were open last. */
export const useMtLines = createStore<{ byItem: Readonly<Record<ItemKey, MtLinesEntry>> }>(
  'mtLines',
  () => ({ byItem: {} }),
)
