import { isKatakanaOnly, isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { verbBehind } from './clause-verb'
import { particleKind } from './particle-kind'
import { type SentenceAhead, withEnds } from './sentence-ahead'
import { readUse, type Use } from './use-rows'
import { type GlossTable, usesKey } from './words'

/** A row that may tell how a word is used, with what stands behind the word where the row looks. */
export type WordUse = Use & { behind: string }

/** The {否定} of classes.txt: 会えない is 见不到, but 月一しか会えない tells when one does meet. */
const denies = (place: Use['place']) => /^(?:ら?\??れ)?\(\?:な\[いかく/.test(place?.after ?? '')
/** 月一しか会えない, but not しかけ. */
const ONLY_SO = /(?<!^|[が、])しか(?!け)[^、]*$/

/** The forms under which the table may have the word, the most precise first, each with its end. */
function formsOf({ tokens }: AnalyzedLine, word: Word): [form: string, end: number][] {
  const { surface, reading, lemma, start, end, tokenStart } = word
  const first = tokens[tokenStart]!.surface
  const forms = new Map([
    [lemma, end],
    // だった has a meaning of its own; of でいいです the table knows the で. サービスセンター is no サービス.
    ...(isKatakanaOnly(surface) ? [] : [[first, start + first.length] as const]),
    [surface, end],
    [`${surface}|${reading}`, end],
  ])
  return [...forms].reverse()
}

/** All rows about the word that don't ask for another part of speech. `text` is that of the line. */
export function usesOfWord(
  table: GlossTable,
  line: AnalyzedLine,
  word: Word,
  text: string,
  ahead: SentenceAhead,
): { kind: string; uses: WordUse[] } {
  const { tokens, begun, chinese } = line
  const { lemma, tokenStart } = word
  // って at the beginning may go on with the line before.
  const kind = (particleKind(table, tokens, tokenStart, chinese) ?? word.posDetail).replace(
    /頭$/,
    begun ? '文' : '頭',
  )
  // Looked for only where a row asks for it.
  let verb: string | undefined
  const behindOf = ({ place }: Use, formEnd: number) => {
    if (!place?.isAtVerb) return text.slice(formEnd)
    verb ??= withEnds(verbBehind(tokens, tokenStart, kind.includes('人')))
    return place.after.includes('＋') ? verb : verb.replace(/^.*?＋/, '')
  }
  const isOnlySo = ONLY_SO.test(ahead.text)
  const uses = formsOf(line, word).flatMap(([form, formEnd]) => {
    // きいて is about no door that goes きい: a row for the stem of a verb says so.
    const isStem = isTagged(word, '動詞') && form === tokens[tokenStart]!.surface && form !== lemma
    return (table.get(usesKey(form)) ?? [])
      .map(readUse)
      .filter(
        use =>
          kind.startsWith(use.kind) &&
          !(isOnlySo && denies(use.place)) &&
          !(isStem && use.kind === '' && !use.place),
      )
      .map(use => ({ ...use, behind: behindOf(use, formEnd) }))
  })
  return { kind, uses }
}
