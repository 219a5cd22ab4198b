import { STUDY_LANG_OPTIONS } from '@/core/lang/options'
import { langPackOf, type StudyLang } from '@/core/lang/packs'
import { laterPart } from '@/core/later-part'
import { DEFAULTS, useSettings } from '@/core/settings/settings'
import { defaultNativeLang, defaultStudyLang } from '@/core/ui-lang/resolve'
import { systemLanguages } from '@/core/ui-lang/ui-lang'

/** Notes that the user has seen the welcome. It comes once the rest of the app can be drawn. */
export const welcomeEnd = laterPart<() => void>()

/** The languages to choose from, each shown by its own name. */
export const WELCOME_LANGS: readonly StudyLang[] = STUDY_LANG_OPTIONS.map(({ id }) => id)
export const langName = (id: StudyLang): string => langPackOf(id).nativeName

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
