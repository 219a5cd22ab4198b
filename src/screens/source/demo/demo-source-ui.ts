import type { ItemKey, SourceKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

type Map<Key extends string, Value> = Readonly<Partial<Record<Key, Value>>>

type SwitchName = 'prepare' | 'notify'

export type DemoSourceUi = {
  /** Where the user changed them. */
  downloads: Map<ItemKey, 'downloading' | 'stopped'>
  /** The switches that the user flipped. */
  toggles: Map<SourceKey, Map<SwitchName, boolean>>
  toggle(key: SourceKey, name: SwitchName, current: boolean): void
  download(key: ItemKey): void
  stop(key: ItemKey): void
}

/** What was done with the sources of the demo world. */
export const useDemoSourceUi = createStore<DemoSourceUi>('demoSourceUi', set => ({
  downloads: {},
  toggles: {},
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
