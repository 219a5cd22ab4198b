// The languages in use. Scene mode is drawn in Japanese for readers of Simplified Chinese,
// whatever the settings say.

import { useSettings } from '@/core/settings/settings'
import { sceneNow, useScene } from '@/core/state/frozen'
import { isJapanese, type NativeLang, type StudyLang } from './packs'
import { appleCountryOf } from './store-country'

export const studyLangNow = (): StudyLang =>
  sceneNow() ? 'ja' : useSettings.getState().s.studyLang

/** A line keeps its own language when the user goes on to study another. */
export const langOfCue = ({ sourceLang }: { sourceLang?: StudyLang }): StudyLang =>
  sourceLang ?? studyLangNow()

export const nativeLangNow = (): NativeLang =>
  sceneNow() ? 'zh-Hans' : useSettings.getState().s.nativeLang

export function useStudyLang(): StudyLang {
  const chosen = useSettings(state => state.s.studyLang)
  return useScene() ? 'ja' : chosen
}

export function useNativeLang(): NativeLang {
  const chosen = useSettings(state => state.s.nativeLang)
  return useScene() ? 'zh-Hans' : chosen
}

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
