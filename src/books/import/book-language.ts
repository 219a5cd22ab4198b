import { isStudyLang, type StudyLang, studyLangOfTrack } from '@/core/lang/packs'
import { lineLang } from '@/transcripts/subtitles/bilingual'

/** The language of a book by its tag, or else by the script of its text. Null: can't be told. */
export function bookLanguage(tag: string | null, sample: string): StudyLang | null {
  const tagged = studyLangOfTrack(tag)
  if (tagged) return tagged
  const script = lineLang(sample)
  if (script === 'zh') return 'zh-Hans'
  return isStudyLang(script) ? script : null
}
