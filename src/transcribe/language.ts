import { primaryLanguage } from '@/core/lang/language-name'

// A source's own language takes precedence over the study language.

const tagOf = (feedLang: string | null, studyLang: string) => feedLang?.trim() || studyLang.trim()

/** Returns the language code for speech recognition. */
export const transcribeLanguage = (feedLang: string | null, studyLang: string): string =>
  primaryLanguage(tagOf(feedLang, studyLang)) ?? 'ja'

/** Whether the transcript should be in Traditional Chinese. */
export const transcribeHant = (feedLang: string | null, studyLang: string): boolean =>
  /^zh[-_](hant|tw|hk|mo)/i.test(tagOf(feedLang, studyLang))
