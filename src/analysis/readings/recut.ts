import { isTagged, type Lexicon, type Token } from '../tokens'

// Corrections of where the tokenizer cuts: each looks at one place in a line and says what stands
// there instead.

/** The most usual word that is written so. */
export function wordOf(
  lexicon: Lexicon,
  surface: string,
  posDetail: string,
  conj?: string,
): Token | null {
  const fitting = lexicon(surface).filter(
    entry => isTagged(entry, posDetail) && (!conj || entry.conj === conj),
  )
  if (fitting.length === 0) return null
  const { cost: _, ...token } = fitting.reduce((a, b) => (b.cost < a.cost ? b : a))
  return token
}

/** The word as it is said in kana that the dictionary lacks. */
export const spoken = (word: Token | null, kana: string): Token | null =>
  word && { ...word, surface: kana, reading: kana }

export type Recut = {
  /** So many tokens, from the one that is looked at on, */
  count: number
  /** give way to these; null where the dictionary lacks one. */
  to: (Token | null)[]
}

/** Whether the word is one of these, between spaces. */
export const isOneOf = (words: string, token: Pick<Token, 'surface'> | undefined) =>
  token !== undefined && words.split(' ').includes(token.surface)

export const isPlainEnd = (token: Token | undefined) =>
  token?.conj === '基本形' && ['動詞', '形容詞', '助動詞'].includes(token.pos)

/** 思う, or 何 in 看守って何？: what was said stands before it. */
export const isSaying = (token: Token | undefined) =>
  token !== undefined &&
  (SAYING.includes(token.lemma) || /^(何|の|こと|意味|さ|やつ|わけ|感じ)$/.test(token.surface))

const SAYING = '言う いう 思う 聞く 頼む 伝える 叫ぶ 怒る 書く ば'.split(' ')

type FindRecut = (tokens: readonly Token[], i: number, lexicon: Lexicon) => Recut | null

/** What finds a recut, behind the words at which it looks, between spaces; `null` stands for any. */
export type RecutRule = readonly [at: string | null, find: FindRecut]

/** Each line goes through all rules, so most of them are only asked about their own words. */
export function createFinder(rules: readonly RecutRule[]): FindRecut {
  const forAny = rules.flatMap(([at, find]) => (at === null ? [find] : []))
  const byWord = new Map<string, FindRecut[]>()
  for (const [at, find] of rules)
    for (const word of at?.split(' ') ?? []) byWord.set(word, [...(byWord.get(word) ?? []), find])
  return (tokens, i, lexicon) => {
    for (const find of byWord.get(tokens[i]!.surface) ?? []) {
      const recut = find(tokens, i, lexicon)
      if (recut) return recut
    }
    for (const find of forAny) {
      const recut = find(tokens, i, lexicon)
      if (recut) return recut
    }
    return null
  }
}
