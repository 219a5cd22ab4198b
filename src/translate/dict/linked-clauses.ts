import { isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import type { DictIndex } from './entries'
import { type Link, linkAt } from './te/between-clauses'

/** What the uses of て in scripts/make-zh-gloss/uses/ call each thing that it may say. */
const NAMED: Readonly<Record<Link, string>> = {
  first: '然后',
  how: '方式',
  why: '因为',
  also: '又',
  ask: '请',
  open: '没说完',
  on: '接着',
  very: '不得了',
}

/** The 所以 of お湯を入れて待つだけなので is that of ので. */
const givesReason = ({ surface, posDetail }: Word) =>
  (/^(?:ので|んで|から)$/.test(surface) && posDetail === '助詞-接続助詞') ||
  /^(?:なので|だから|ですから|それで|そのため|したがって)$/.test(surface)

/** Of the uses of て the one that joins these clauses, or those that may, the likeliest first. */
export function usesBetween(
  uses: string,
  line: AnalyzedLine,
  word: Word,
  entries: DictIndex,
): string {
  const [main = '', ...told] = uses.split('/')
  const parts = main.split('；')
  // 妹は学生で、 is said of nouns.
  const joins = isTagged(word, '助詞-接続助詞') || /^(?:是|用)/.test(uses)
  if (parts.length === 1 || !joins || !/^[てで]ー*$/.test(word.surface)) return uses
  const at = line.words.findIndex(({ start }) => start === word.start)
  const found = linkAt(line, at, entries)
  // 繰り返しで飽きた tells why; what else it may be depends on the noun.
  const isOfNoun = uses.startsWith('用')
  if (isOfNoun && (found?.link !== 'why' || line.words[at + 1]?.surface !== '、')) return uses
  const meant = found && [...told, ...parts].find(part => part.includes(NAMED[found.link]))
  if (!meant) return main
  return found.isSure || line.words.some(givesReason)
    ? meant
    : [meant, ...parts.filter(part => part !== meant)].join('；')
}
