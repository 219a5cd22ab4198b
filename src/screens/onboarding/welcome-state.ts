import { kvGet, kvSet } from '@/core/db/accessors/kv'
import { sourceCount } from '@/core/db/accessors/sources'
import { db } from '@/core/db/open'
import { useSettings } from '@/core/settings/settings'
import { chosenLangs } from './welcome-langs'

// The welcome asks a new user what they study. Each device shows it once.

const SEEN_KEY = 'onboarded'

export type WelcomeFacts = {
  seen: boolean
  /** Whether the user's settings are older than the welcome. */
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
  // Only records what the user chose. Recorded defaults would override the settings in their
  // account.
  useSettings.setState({ s: { ...s, level: s.level ?? 'intermediate' } })
  set(chosenLangs(s))
  try {
    kvSet(db, SEEN_KEY, true)
  } catch (error) {
    console.warn('[Tavolin] 欢迎页看过了没记上：', error)
  }
}
