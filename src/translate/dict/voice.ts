import { isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { usesInLine } from './uses'
import type { GlossTable } from './words'

/** What れる, させる and the like make of a verb, as far as it is certain. */
const FORM = /^(?:被|能|让……)$/
/** What somebody is made to do, which 飲ます says by itself. 让（给） is giving. */
const MADE = /^(?:让(?!（)|使(?!用))(?:……|人)?/
/** 受欢迎 needs no 被, and （先を越される） explains all that stands there. */
const SAYS_FORM = /被|……|让(?!（)|使(?!用)|受(?!伤)|挨|遭|惹|逗|令|据说|得到|^能|[ぁ-ん]/

/** Says who does it to whom: 怒られる is 被骂, 食べさせる 让……吃, and 行かされる 被迫去. */
export function inItsVoice(
  line: AnalyzedLine,
  word: Word,
  chinese: string,
  table: GlossTable,
): string {
  let said = chinese
  let isMade = word.lemma.endsWith('す') && MADE.test(chinese)
  let end = word.start
  for (let i = word.tokenStart; i < word.tokenEnd; i++) {
    const token = line.tokens[i]!
    const start = end
    end += token.surface.length
    if (!isTagged(token, '動詞-接尾')) continue
    const ending = { ...token, start, end, tokenStart: i, tokenEnd: i + 1 }
    const form = usesInLine(table, line, ending)?.here ?? ''
    const isForced = isMade && /^ら?れる$/.test(token.lemma)
    isMade = form === '让……'
    if (isForced && !/^[被令]/.test(said)) said = `被迫${said.replace(MADE, '')}`
    else if (FORM.test(form) && !SAYS_FORM.test(said) && !(form === '能' && said.includes('不')))
      said = form + said
  }
  // 被甩（人） would be somebody else.
  return said.startsWith('被') ? said.replace('（人）', '') : said
}
