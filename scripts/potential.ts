import { changeLastVowel } from '../src/analysis/godan-verbs'

/** Returns the potential form of a godan verb, 読める for 読む. Null for others, by JMdict's codes. */
export function potentialOf(verb: string, codes: readonly string[]): string | null {
  const stem = changeLastVowel(verb, 'u', 'e')
  return stem && codes.some(code => code.startsWith('v5')) ? `${stem}る` : null
}
