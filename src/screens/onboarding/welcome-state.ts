import { kvGet, kvSet } from '@/core/db/accessors/kv'
import { sourceCount } from '@/core/db/accessors/sources'
import { db } from '@/core/db/open'
import { useSettings } from '@/core/settings/settings'
import { chosenLangs } from './welcome-langs'

// The welcome asks a new user what they study. It is due once on each device.

const SEEN_KEY = 'onboarded'

export type WelcomeFacts = {
  seen: boolean
  /** The user's settings are from before there was a welcome. */
  legacy: boolean
  sources: number
}

export const needsWelcome = ({ seen, legacy, sources }: WelcomeFacts): boolean =>
  !seen && !legacy && sources === 0

export function needsWelcomeNow(): boolean {
  const facts = { seen: false, legacy: useSettings.getState().s.level !== null, sources: 0 }
  try {
    facts.seen = kvGet(db, SEEN_KEY) === true
    facts.sources = sourceCount(db)
  } catch {}
  return needsWelcome(facts)
}

export function finishWelcome(): void {
  const { s, set } = useSettings.getState()
  // Only a choice counts as a change: who has an account finds there what they study.
  useSettings.setState({ s: { ...s, level: s.level ?? 'intermediate' } })
  set(chosenLangs(s))
  try {
    kvSet(db, SEEN_KEY, true)
  } catch (error) {
    console.warn('[Tavolin] 欢迎页看过了没记上：', error)
  }
}
