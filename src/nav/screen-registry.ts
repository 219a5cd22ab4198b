import { GROUP_OF, type GroupName, type ScreenCode } from './codes'
import { addEntries } from './entries/add'
import { articleEntries } from './entries/article'
import { cardEntries } from './entries/card'
import { episodeEntries } from './entries/episode'
import { gateEntries } from './entries/gate'
import { loginEntries } from './entries/login'
import { onboardingEntries } from './entries/onboarding'
import { playerEntries } from './entries/player'
import { pointsEntries } from './entries/points'
import { quickEntries } from './entries/quick'
import { savedEntries } from './entries/saved'
import { searchEntries } from './entries/search'
import { settingsEntries } from './entries/settings'
import { sourceEntries } from './entries/source'
import { subsEntries } from './entries/subs'
import { todayEntries } from './entries/today'
import { youtubeEntries } from './entries/youtube'

/** The names by which a screen calls its controls, with each control's place in the code's table. */
export type ControlKeys = Readonly<Record<string, number>>

export type ScreenEntry = {
  /** Whether the app's own screen shows the code. A placeholder stands in for it otherwise. */
  implemented: boolean
  keys: ControlKeys
}

/** The entries of codes that belong together. */
export type ScreenGroup = { readonly [Code in ScreenCode]?: ScreenEntry }

export const REGISTRY: Readonly<Record<GroupName, ScreenGroup>> = {
  today: todayEntries,
  subs: subsEntries,
  add: addEntries,
  search: searchEntries,
  source: sourceEntries,
  episode: episodeEntries,
  card: cardEntries,
  player: playerEntries,
  points: pointsEntries,
  quick: quickEntries,
  saved: savedEntries,
  settings: settingsEntries,
  gate: gateEntries,
  login: loginEntries,
  onboarding: onboardingEntries,
  article: articleEntries,
  youtube: youtubeEntries,
}

export function entryOf(code: ScreenCode): ScreenEntry {
  const group = GROUP_OF[code]
  const entry = REGISTRY[group][code]
  if (!entry) throw new Error(`${code} 没在 ${group} 组的 index 里登记`)
  return entry
}
