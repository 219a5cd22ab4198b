import { textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from '../analyzed-line'

// Which part of the translation tells of a word's own sentence.

const sentencesOf = (text: string) => text.match(/[^。！？!?]+[。！？!?」』”]*/g) ?? []

/** Where the translation has the word's own sentence, if it has as many as the line. */
export function ownSentence({ tokens, chinese = '' }: AnalyzedLine, { start }: Word) {
  const line = textOf(tokens)
  const translated = sentencesOf(chinese)
  if (translated.length !== sentencesOf(line).length) return null
  const at = sentencesOf(line.slice(0, start + 1)).length
  const end = translated.slice(0, at).join('').length
  return { start: end - translated[at - 1]!.length, end }
}

/** What けど and から may be in Chinese. */
const LINKS_CLAUSES = /虽|尽管|但|不过|可是|只是|倒是|因为|由于|然后/

/** Whether the next line goes on behind it, as behind the けどね of 行きたいけどね. */
function leadsToNextLine({ tokens, rest = [] }: AnalyzedLine, { end }: Word): boolean {
  const text = textOf(tokens)
  const mark = text.endsWith('、') ? '' : (rest[0]?.surface ?? '')
  return rest.length > 0 && /^[ねさな]*、$/.test(text.slice(end) + mark)
}

/** The translation as far as the word's own sentence: the 说 of the second one says nothing of the first. */
export function toldSoFar(line: AnalyzedLine, word: Word): string | undefined {
  const { chinese, nextChinese } = line
  if (!chinese || !leadsToNextLine(line, word))
    return chinese?.slice(0, ownSentence(line, word)?.end)
  // The 但是 of けど at the end of a line begins the next one.
  if (nextChinese)
    return `${chinese.replace(/，$/, '')}，${nextChinese.replace(/[，。？！].*/s, '')}`
  return LINKS_CLAUSES.test(chinese) ? chinese : undefined
}
