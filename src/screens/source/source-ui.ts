import type { SourceKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

type Flags = Readonly<Partial<Record<SourceKey, boolean>>>

type SourceUiState = {
  /** The sources whose description is shown whole. */
  expanded: Flags
  /** The sources whose description is shown in Chinese. */
  zh: Flags
  flip(field: 'expanded' | 'zh', key: SourceKey): void
}

/** What the pages of sources remember until the app ends. */
export const useSourceUi = createStore<SourceUiState>('sourceUi', set => ({
  expanded: {},
  zh: {},
  flip: (field, key) =>
    set(({ [field]: flags }) => ({ [field]: { ...flags, [key]: !flags[key] } })),
}))
