import { hasKanji } from '../../src/analysis/tokens'
import type { EntryRow } from '../../src/translate/dict/entries'

/**
 * Returns the other spellings of a verb: そなわる for 備わる. Leaves out ambiguous ones: つく can be several
 * verbs, and a short one such as あるく starts like あるか.
 */
export function verbSpellings(dictionary: readonly EntryRow[]): (verb: string) => string[] {
  const rowsOf = new Map<string, EntryRow[]>()
  for (const row of dictionary) {
    const [kanji, kana, codes] = row
    if (!codes.some(code => /^v(?![ist]|k)/.test(code))) continue
    for (const form of new Set([...kanji, ...kana]))
      rowsOf.set(form, [...(rowsOf.get(form) ?? []), row])
  }
  const isUnambiguous = (form: string) => rowsOf.get(form)?.length === 1
  return verb => {
    const [kanji = [], kana = []] = isUnambiguous(verb) ? rowsOf.get(verb)![0]! : []
    return [...kanji, ...kana].filter(
      form => form !== verb && isUnambiguous(form) && form.length > (hasKanji(form) ? 2 : 3),
    )
  }
}
