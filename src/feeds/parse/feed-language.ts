import type { ParsedFeed } from '@/core/db/parsed-feed'
import { primaryLanguage } from '@/core/lang/language-name'
import { lineLang } from '@/transcripts/subtitles/bilingual'

/** Countries that feeds name in place of their languages. */
const COUNTRIES = new Map([
  ['jp', 'ja'],
  ['kr', 'ko'],
  ['cn', 'zh'],
])

/** The language of a feed, as it says. But some software calls every feed English. */
export function feedLanguage({ language, title, description, items }: ParsedFeed) {
  const primary = primaryLanguage(language) ?? ''
  if (primary !== 'en') return COUNTRIES.get(primary) ?? language
  const text = [title, description, ...items.map(item => item.title)].join()
  const others = text.replace(/\P{L}|\p{Script=Latin}/gu, '')
  const isEnglish = others.length * 2 <= text.replace(/\P{L}/gu, '').length
  const script = lineLang(others)
  return isEnglish || script === 'none' ? language : script
}
