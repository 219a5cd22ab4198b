import { isStudyLang, type StudyLang, studyLangOfTrack } from '@/core/lang/packs'
import { lineLang } from '@/transcripts/subtitles/bilingual'

/** Returns the language by the book's tag, or else by the script of its text. Null if unknown. */
export function bookLanguage(tag: string | null, sample: string): StudyLang | null {
  const tagged = studyLangOfTrack(tag)
  if (tagged) return tagged
  const script = lineLang(sample)
  if (script === 'zh') return 'zh-Hans'
  return isStudyLang(script) ? script : null
}
