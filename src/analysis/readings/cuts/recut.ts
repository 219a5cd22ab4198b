import { isTagged, type Lexicon, type Token } from '../../tokens'

// Corrections of where the tokenizer cuts: each looks at one place in a line and says what stands
// there instead.

/** The most usual word that is written so. */
export function wordOf(
  lexicon: Lexicon,
  surface: string,
  posDetail: string,
  conj?: string,
  lemma?: string,
): Token | null {
  const fitting = lexicon(surface).filter(
    entry =>
      isTagged(entry, posDetail) &&
      (!conj || entry.conj === conj) &&
      (!lemma || entry.lemma === lemma),
  )
  if (fitting.length === 0) return null
  const { cost: _, ...token } = fitting.reduce((a, b) => (b.cost < a.cost ? b : a))
  return token
}

/** The word of a row: "行っ 動詞-自立 連用タ接続 行く". */
export function readWord(lexicon: Lexicon, text: string): Token | null {
  const [surface = '', posDetail = '', conj, lemma] = text.split(' ')
  return wordOf(lexicon, surface, posDetail, conj, lemma)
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

/** The lists of `isOneOf`, which asks for the same ones in every line. */
const lists = new Map<string, ReadonlySet<string>>()

/** Whether the word is one of these, between spaces. */
export function isOneOf(words: string, token: Pick<Token, 'surface'> | undefined): boolean {
  if (!token) return false
  let list = lists.get(words)
  if (!list) {
    list = new Set(words.split(' '))
    lists.set(words, list)
  }
  return list.has(token.surface)
}

export const isPlainEnd = (token: Token | undefined) =>
  token?.conj === '基本形' && ['動詞', '形容詞', '助動詞'].includes(token.pos)

export const isClauseStart = (last: Token | undefined) => !last || last.pos === '記号'

/** 思う, or 何 in 看守って何？: what was said stands before it. */
export const isSaying = (token: Token | undefined) =>
  token !== undefined &&
  (SAYING.includes(token.lemma) || /^(何|の|こと|意味|さ|やつ|わけ|感じ)$/.test(token.surface))

const SAYING = '言う いう 思う 聞く 頼む 伝える 叫ぶ 怒る 書く ば'.split(' ')

export type FindRecut = (tokens: readonly Token[], i: number, lexicon: Lexicon) => Recut | null

/**
 * What finds a recut, behind the words at which it looks, between spaces; `null` stands for any. Then
 * `next` can say which words may follow.
 */
export type RecutRule = readonly [at: string | null, find: FindRecut, next?: string]

function byWords(rules: readonly (readonly [words: string, find: FindRecut])[]) {
  const found = new Map<string, FindRecut[]>()
  for (const [words, find] of rules)
    for (const word of words.split(' ')) found.set(word, [...(found.get(word) ?? []), find])
  return found
}

function ask(
  finds: readonly FindRecut[] | undefined,
  tokens: readonly Token[],
  i: number,
  lexicon: Lexicon,
): Recut | null {
  if (!finds) return null
  for (const find of finds) {
    const recut = find(tokens, i, lexicon)
    // Where the dictionary lacks a word, another rule may know better.
    if (recut && !recut.to.includes(null)) return recut
  }
  return null
}

/** Each line goes through all rules, so most of them are only asked about their own words. */
export function createFinder(rules: readonly RecutRule[]): FindRecut {
  const forAny = rules.flatMap(([at, find, next]) => (at === null && !next ? [find] : []))
  const atWord = byWords(rules.flatMap(([at, find]) => (at === null ? [] : [[at, find] as const])))
  const beforeWord = byWords(
    rules.flatMap(([, find, next]) => (next ? [[next, find] as const] : [])),
  )
  return (tokens, i, lexicon) => {
    const next = tokens[i + 1]
    return (
      ask(atWord.get(tokens[i]!.surface), tokens, i, lexicon) ??
      ask(next && beforeWord.get(next.surface), tokens, i, lexicon) ??
      ask(forAny, tokens, i, lexicon)
    )
  }
}
