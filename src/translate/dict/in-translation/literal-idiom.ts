import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from '../analyzed-line'
import { isVerbOrAdjective } from '../use-rows'
import { type GlossTable, glossOf, isContentWord } from '../words'
import { isInTranslation } from './find-rendering'
import { idiomIn, isIdiomInTranslation } from './idiom-senses'
import { addsMeaning, bestRendering } from './renderings'

/**
 * Whether the translation takes an idiom literally, word by word: 切到手 for 手を切る, which can also be
 * 断绝来往. `senseInTranslation` finds the sense of the verb alone.
 */
export function isIdiomLiteral(line: AnalyzedLine, sense: string, table: GlossTable): boolean {
  const { chinese } = line
  const idiom = chinese && idiomIn(sense)
  if (!idiom || isIdiomInTranslation(chinese, sense)) return false
  const named = line.words.filter(
    word =>
      isContentWord(word) &&
      idiom.includes(isVerbOrAdjective(word.posDetail) ? word.lemma.slice(0, -1) : word.lemma),
  )
  const isLiteral = (word: Word) => {
    if (!isVerbOrAdjective(word.posDetail))
      return isInTranslation(chinese, glossOf(table, word.lemma, word.reading).join('、'))
    const found = bestRendering(line, word, table)
    return found !== undefined && addsMeaning(word, '', chinese.slice(found.start, found.end))
  }
  return named.length > 1 && named.every(isLiteral)
}
