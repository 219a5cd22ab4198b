import { isTagged, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'

const MANNERS = new Map([
  ['やすい', '容易'],
  ['にくい', '不容易'],
  ['づらい', '不容易'],
  ['がたい', '难以'],
])

function mannerOf(tokens: readonly Token[], { tokenStart, tokenEnd }: Word): string | undefined {
  // Of 言われやすい the Chinese would say nothing of being told.
  const ending = tokens.slice(tokenStart + 1, tokenEnd).find(token => !isTagged(token, '動詞-自立'))
  const isTooMuch = /^(?:すぎ|過ぎ)る$/.test(ending?.lemma ?? '')
  // Verbs say it in many ways: 喝多了, 睡过头.
  if (isTooMuch) return isTagged(tokens[tokenStart], '形容詞') ? '太' : undefined
  return MANNERS.get(ending?.lemma ?? '')
}

/** Says what the ending makes of a word: 使いやすい is 容易用, and 寒すぎる （天气）太冷. */
export function inItsManner(
  tokens: readonly Token[],
  word: Word,
  [here = '', ...others]: readonly string[],
): string[] {
  const manner = here && mannerOf(tokens, word)
  return [manner ? here.replace(/^(?:（.*?）)?/, `$&${manner}`) : here, ...others]
}
