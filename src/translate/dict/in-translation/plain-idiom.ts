import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from '../analyzed-line'
import { isOfThing } from '../use-rows'
import { type GlossTable, glossOf, isContentWord } from '../words'
import { isSaidIn } from './find-rendering'
import { idiomIn, isIdiomSaidIn } from './idiom-senses'
import { bestRendering, saysMore } from './renderings'

/**
 * Whether the translation takes an idiom literally, word by word: 切到手 for 手を切る, which can also be
 * 断绝来往. `senseInTranslation` finds the sense of the verb alone.
 */
export function isIdiomPlain(line: AnalyzedLine, sense: string, table: GlossTable): boolean {
  const { chinese } = line
  const idiom = chinese && idiomIn(sense)
  if (!idiom || isIdiomSaidIn(chinese, sense)) return false
  const named = line.words.filter(
    word =>
      isContentWord(word) &&
      idiom.includes(isOfThing(word.posDetail) ? word.lemma.slice(0, -1) : word.lemma),
  )
  const isPlain = (word: Word) => {
    if (!isOfThing(word.posDetail))
      return isSaidIn(chinese, glossOf(table, word.lemma, word.reading).join('、'))
    const found = bestRendering(line, word, table)
    return found !== undefined && saysMore(word, '', chinese.slice(found.start, found.end))
  }
  return named.length > 1 && named.every(isPlain)
}
