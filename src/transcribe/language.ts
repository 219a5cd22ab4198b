// A source's own language counts before the learner's.

const tagOf = (feedLang: string | null, studyLang: string) => feedLang?.trim() || studyLang.trim()

/** The code by which recognition is asked for a language. */
export function transcribeLanguage(feedLang: string | null, studyLang: string): string {
  const [base] = tagOf(feedLang, studyLang).toLowerCase().split(/[-_]/)
  return base || 'ja'
}

/** Whether the transcript is wanted in Traditional Chinese. */
export const transcribeHant = (feedLang: string | null, studyLang: string): boolean =>
  /^zh[-_](hant|tw|hk|mo)/i.test(tagOf(feedLang, studyLang))
