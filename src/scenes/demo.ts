import { createStore } from '@/core/state/create-store'
import { FIXTURES, type FixtureWorld } from '@/scenes/fixtures'

/** The demo data, which scenes read and change. */
export const useDemo = createStore<FixtureWorld>('demo', () => structuredClone(FIXTURES))

/** Changes a deep copy, which then replaces the whole state, so that all components update. */
export function patchDemo(mutate: (world: FixtureWorld) => void): void {
  const copy = structuredClone(useDemo.getState())
  mutate(copy)
  useDemo.setState(copy, true)
}

const world = useDemo.getState

/** Finds records in the current demo data. A missing record is undefined. */
export const sel = {
  source: (key: string) => world().sources.find(source => source.key === key),
  item: (key: string) => world().items.find(item => item.key === key),
  itemsOf: (sourceKey: string) => world().items.filter(item => item.sourceKey === sourceKey),
  study: (itemKey: string) => world().studies.find(study => study.itemKey === itemKey),
  cue: (itemKey: string, index: number) =>
    sel.study(itemKey)?.cues.find(cue => cue.index === index),
  progress: (itemKey: string) => world().progress.find(row => row.itemKey === itemKey),
  prep: (itemKey: string) => world().prep.find(row => row.itemKey === itemKey),
  savedLines: () => world().savedLines,
  savedWords: () => world().savedWords,
  known: () => world().known,
}
