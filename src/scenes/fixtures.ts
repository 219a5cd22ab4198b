// The demo world that scene mode shows in place of the user's data. Plain data only: the demo
// store works on deep copies of it. So far it is empty, and its records have only the fields by
// which the demo store finds them; each data set brings its own type along.

export type FixtureWorld = {
  sources: { key: string }[]
  items: { key: string; sourceKey: string }[]
  prep: { itemKey: string }[]
  progress: { itemKey: string }[]
  studies: { itemKey: string; cues: { index: number }[] }[]
  savedLines: { key: string }[]
  savedWords: { id: string }[]
  known: { key: string }[]
}

export const FIXTURES: FixtureWorld = {
  sources: [],
  items: [],
  prep: [],
  progress: [],
  studies: [],
  savedLines: [],
  savedWords: [],
  known: [],
}
