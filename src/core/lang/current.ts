// The languages in use.

import { useSettings } from '@/core/settings/settings'
import { isJapanese, type NativeLang, type StudyLang } from './packs'
import { appleCountryOf } from './store-country'

export const studyLangNow = (): StudyLang => useSettings.getState().s.studyLang

/** A line keeps its own language when the user goes on to study another. */
export const langOfCue = ({ sourceLang }: { sourceLang?: StudyLang }): StudyLang =>
  sourceLang ?? studyLangNow()

export const nativeLangNow = (): NativeLang => useSettings.getState().s.nativeLang

export const useStudyLang = (): StudyLang => useSettings(({ s }) => s.studyLang)
export const useNativeLang = (): NativeLang => useSettings(({ s }) => s.nativeLang)

export const studyingJapanese = () => isJapanese(studyLangNow())

/** The podcast directory's country for a study language, or null where it has none. */
export const appleRegionOf = appleCountryOf
export const appleRegionNow = () => appleRegionOf(studyLangNow())
export const useAppleRegion = () => appleRegionOf(useStudyLang())

export const copyOriginalLabel = (lang = studyLangNow()) =>
  isJapanese(lang) ? '复制日文' : '复制原文'
export const textSizeLabel = () => (studyingJapanese() ? '日文字号' : '字号')
/** Stands small and large at the ends of the slider for the size. */
export const sizeSample = () => (studyingJapanese() ? 'あ' : 'A')
