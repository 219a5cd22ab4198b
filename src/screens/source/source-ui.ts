import type { ItemKey, SourceKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

type Map<Key extends string, Value> = Readonly<Partial<Record<Key, Value>>>

type SwitchName = 'prepare' | 'notify'

type SourceUi = {
  /** Of demo episodes, where the user changed it. */
  downloads: Map<ItemKey, 'downloading' | 'stopped'>
  /** Of demo sources, the switches that the user flipped. */
  toggles: Map<SourceKey, Map<SwitchName, boolean>>
  /** The sources whose description is shown whole. */
  expanded: Map<SourceKey, boolean>
  /** The sources whose description is shown in Chinese. */
  zh: Map<SourceKey, boolean>
}

export type SourceUiState = SourceUi & {
  flip(field: 'expanded' | 'zh', key: SourceKey): void
  toggle(key: SourceKey, name: SwitchName, current: boolean): void
  download(key: ItemKey): void
  stop(key: ItemKey): void
}

/** What the pages of sources remember until the app ends. */
export const useSourceUi = createStore<SourceUiState>('sourceUi', set => ({
  downloads: {},
  toggles: {},
  expanded: {},
  zh: {},
  flip: (field, key) =>
    set(({ [field]: flags }) => ({ [field]: { ...flags, [key]: !flags[key] } })),
  toggle: (key, name, current) =>
    set(({ toggles }) => ({
      toggles: { ...toggles, [key]: { ...toggles[key], [name]: !current } },
    })),
  download: key => set(({ downloads }) => ({ downloads: { ...downloads, [key]: 'downloading' } })),
  // What the user started comes to nothing; what the demo world had begun stays where it was.
  stop: key =>
    set(({ downloads }) => ({
      downloads: {
        ...downloads,
        [key]: downloads[key] === 'downloading' ? undefined : 'stopped',
      },
    })),
}))
