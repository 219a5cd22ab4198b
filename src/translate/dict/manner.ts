import { isTagged, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { ifDenied } from './denial'
import { inItsVoice } from './voice'
import type { GlossTable } from './words'

const MANNERS = new Map([
  ['やすい', '容易'],
  ['にくい', '不容易'],
  ['づらい', '不容易'],
  ['がたい', '难以'],
])

function mannerOf(tokens: readonly Token[], { tokenStart, tokenEnd }: Word): string | undefined {
  const ending = tokens
    .slice(tokenStart + 1, tokenEnd)
    .find(token => !isTagged(token, '動詞-自立') && !isTagged(token, '動詞-接尾'))
  const isTooMuch = /^(?:すぎ|過ぎ)る$/.test(ending?.lemma ?? '')
  // Verbs say it in many ways: 喝多了, 睡过头.
  if (isTooMuch) return isTagged(tokens[tokenStart], '形容詞') ? '太' : undefined
  return MANNERS.get(ending?.lemma ?? '')
}

/** Says what the endings make of a word: 使いやすい is 容易用, 盗まれる 被偷, and 寒すぎる （天气）太冷. */
export function inItsManner(
  line: AnalyzedLine,
  word: Word,
  [here = '', ...others]: readonly string[],
  table: GlossTable | null,
): string[] {
  if (!here || !table) return [here, ...others]
  const { tokens } = line
  const said = ifDenied(tokens, word, inItsVoice(line, word, here, table))
  const isPassive = tokens
    .slice(word.tokenStart, word.tokenEnd)
    .some(token => /^ら?れる$/.test(token.lemma))
  // Of 使われやすい 容易用 would say that it's easy to use.
  const manner = !isPassive || said.includes('被') ? mannerOf(tokens, word) : undefined
  return [manner ? said.replace(/^(?:（.*?）)?/, `$&${manner}`) : said, ...others]
}
