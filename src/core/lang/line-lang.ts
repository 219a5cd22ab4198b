/** "latin" for all languages in Latin letters, and "none" for a line without letters. */
export type LineLang = 'ja' | 'ko' | 'th' | 'ar' | 'hi' | 'bn' | 'ru' | 'zh' | 'latin' | 'none'

// The first script found in a line decides. Han characters mean Chinese only in a line without
// kana.
const SCRIPTS: readonly [LineLang, RegExp][] = [
  ['ja', /[\u3041-\u3096\u30A1-\u30FA\u30FC\u31F0-\u31FF\uFF66-\uFF9D]/],
  ['ko', /[\uAC00-\uD7A3\u1100-\u11FF\u3130-\u318F]/],
  ['th', /[\u0E00-\u0E7F]/],
  ['ar', /[\u0600-\u06FF\u0750-\u077F\uFB50-\uFDFF\uFE70-\uFEFF]/],
  ['hi', /[\u0900-\u097F]/],
  ['bn', /[\u0980-\u09FF]/],
  ['ru', /[\u0400-\u04FF]/],
  ['zh', /\p{Script=Han}/u],
  ['latin', /[A-Za-z]/],
]

/** Guesses a line's language from its script. */
export const lineLang = (text: string): LineLang =>
  SCRIPTS.find(([, script]) => script.test(text))?.[0] ?? 'none'
