import { STUDY_LANG_OPTIONS } from '@/core/lang/options'
import { langPackOf, type StudyLang } from '@/core/lang/packs'
import { laterPart } from '@/core/later-part'
import { DEFAULTS, type Settings, useSettings } from '@/core/settings/settings'
import { defaultNativeLang, defaultStudyLang } from '@/core/ui-lang/resolve'
import { systemLanguages } from '@/core/ui-lang/ui-lang'

/** Notes that the user has seen the welcome. It comes once the rest of the app can be drawn. */
export const welcomeEnd = laterPart<() => void>()

/** The languages to choose from, each shown by its own name. */
export const WELCOME_LANGS: readonly StudyLang[] = STUDY_LANG_OPTIONS.map(({ id }) => id)
export const langName = (id: StudyLang): string => langPackOf(id).nativeName

type Langs = Pick<Settings, 'nativeLang' | 'studyLang'>

/** The device's language, and what its speakers mostly study. */
function offeredLangs(): Langs {
  const nativeLang = defaultNativeLang(systemLanguages())
  return { nativeLang, studyLang: defaultStudyLang(nativeLang) }
}

/** Those that the user has chosen in place of the offered ones. */
export function chosenLangs({ nativeLang, studyLang }: Langs): Partial<Langs> {
  const offered = offeredLangs()
  return {
    ...(nativeLang !== offered.nativeLang && { nativeLang }),
    ...(studyLang !== offered.studyLang && { studyLang }),
  }
}

/** Makes the offer where the user hasn't chosen. Nothing is kept before the user has agreed. */
export function presetWelcomeLangs(): void {
  const { s } = useSettings.getState()
  const offered = offeredLangs()
  const nativeLang = s.nativeLang === DEFAULTS.nativeLang ? offered.nativeLang : s.nativeLang
  const studyLang = s.studyLang === DEFAULTS.studyLang ? offered.studyLang : s.studyLang
  if (nativeLang === s.nativeLang && studyLang === s.studyLang) return
  useSettings.setState({ s: { ...s, nativeLang, studyLang } })
}
