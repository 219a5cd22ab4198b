import type { StudyLang } from '@/core/lang/packs'

type Codes = {
  gutendex: string
  /** Several spellings, because uploaders to the Internet Archive enter languages freely. */
  archive: readonly string[]
}

const CHINESE: Codes = { gutendex: 'zh', archive: ['chi', 'zho', 'cmn', 'Chinese', 'zh'] }

/** Codes of the study languages in the libraries' APIs. */
export const BOOK_LANGUAGES: Record<StudyLang, Codes> = {
  ja: { gutendex: 'ja', archive: ['jpn', 'Japanese', 'ja'] },
  en: { gutendex: 'en', archive: ['eng', 'English', 'en'] },
  ko: { gutendex: 'ko', archive: ['kor', 'Korean', 'ko'] },
  fr: { gutendex: 'fr', archive: ['fre', 'fra', 'French', 'fr'] },
  es: { gutendex: 'es', archive: ['spa', 'Spanish', 'es'] },
  de: { gutendex: 'de', archive: ['ger', 'deu', 'German', 'de'] },
  it: { gutendex: 'it', archive: ['ita', 'Italian', 'it'] },
  ru: { gutendex: 'ru', archive: ['rus', 'Russian', 'ru'] },
  th: { gutendex: 'th', archive: ['tha', 'Thai', 'th'] },
  vi: { gutendex: 'vi', archive: ['vie', 'Vietnamese', 'vi'] },
  ar: { gutendex: 'ar', archive: ['ara', 'Arabic', 'ar'] },
  pt: { gutendex: 'pt', archive: ['por', 'Portuguese', 'pt'] },
  nl: { gutendex: 'nl', archive: ['dut', 'nld', 'Dutch', 'nl'] },
  hi: { gutendex: 'hi', archive: ['hin', 'Hindi', 'hi'] },
  sv: { gutendex: 'sv', archive: ['swe', 'Swedish', 'sv'] },
  'zh-Hans': CHINESE,
  'zh-Hant': CHINESE,
}
