import { kvGet, kvSet } from '@/core/db/accessors/kv'
import { sourceCount } from '@/core/db/accessors/sources'
import { db } from '@/core/db/open'
import { STUDY_LANG_OPTIONS } from '@/core/lang/options'
import { langPackOf, type StudyLang } from '@/core/lang/packs'
import { DEFAULTS, useSettings } from '@/core/settings/settings'
import { defaultNativeLang, defaultStudyLang } from '@/core/ui-lang/resolve'
import { systemLanguages } from '@/core/ui-lang/ui-lang'

// The welcome asks a new user what they study. It is due once on each device.

const SEEN_KEY = 'onboarded'

/** The languages to choose from, each shown by its own name. */
export const WELCOME_LANGS: readonly StudyLang[] = STUDY_LANG_OPTIONS.map(({ id }) => id)
export const langName = (id: StudyLang): string => langPackOf(id).nativeName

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

/**
 * Offers the device's language and what its speakers mostly study, where the user hasn't chosen.
 * Nothing is kept before the user has agreed.
 */
export function presetWelcomeLangs(): void {
  const { s } = useSettings.getState()
  const native = defaultNativeLang(systemLanguages())
  const nativeLang = s.nativeLang === DEFAULTS.nativeLang ? native : s.nativeLang
  const studyLang = s.studyLang === DEFAULTS.studyLang ? defaultStudyLang(native) : s.studyLang
  if (nativeLang === s.nativeLang && studyLang === s.studyLang) return
  useSettings.setState({ s: { ...s, nativeLang, studyLang } })
}

export function finishWelcome(): void {
  const { s, set } = useSettings.getState()
  const { studyLang, nativeLang, level } = s
  set({ studyLang, nativeLang, level: level ?? 'intermediate' })
  try {
    kvSet(db, SEEN_KEY, true)
  } catch (error) {
    console.warn('[Tavolin] 欢迎页看过了没记上：', error)
  }
}
