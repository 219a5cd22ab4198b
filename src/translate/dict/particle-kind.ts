import { isTagged, type Token } from '@/analysis/tokens'
import { type GlossTable, kindKey } from './words'

// 母に, 夏に, 取りに and 静かに: what particles say depends on what they stand behind.

/** Of a time or of a place, as what they belong to: 食事の前 and 駅の前, 会議中 and 世界中. */
const OF_EITHER = /^(?:前|まえ|前後|うち|中|じゅう|途中|間|あいだ)$/

const PART_OF_NOUN = /^(?:名詞|接頭詞)/

const textFrom = (tokens: readonly Token[], start: number, end: number) =>
  tokens
    .slice(start, end)
    .map(({ surface }) => surface)
    .join('')

/**
 * What the noun before a particle names, the more usual first. 料理教室 is a 教室, シェアハウス a
 * ハウス, 天文台 a 台.
 */
function kindsOfNoun(table: GlossTable, tokens: readonly Token[], end: number): string[] {
  const last = tokens[end - 1]
  if (!last) return []
  if (isTagged(last, '名詞-固有名詞-人名')) return ['人']
  // 立ち合いで: some nouns look like forms of verbs.
  if (isTagged(last, '動詞-自立')) return table.get(kindKey(last.surface)) ?? []
  if (!PART_OF_NOUN.test(last.posDetail)) return []
  let start = end - 1
  while (start > 0 && end - start < 4 && PART_OF_NOUN.test(tokens[start - 1]!.posDetail)) start--
  const name = textFrom(tokens, start, end)
  const ofPart = /[ァ-ヶー]$/.test(name) ? 3 : /[一-龥]{3}$/.test(name) ? 1 : 2
  const shortest = Math.min(last.surface.length, ofPart)
  for (let at = 0; at <= name.length - shortest; at++) {
    const kinds = table.get(kindKey(name.slice(at)))
    if (kinds) return kinds
  }
  if (isTagged(last, '名詞-接尾-人名')) return ['人']
  if (isTagged(last, '名詞-サ変接続')) return ['行為']
  return isTagged(last, '名詞-固有名詞-地域') ? ['場所'] : []
}

/** 寝る前, その間, 食事の前, 三年前 and 会議中, but no 部屋の中. */
function isOfTime(table: GlossTable, tokens: readonly Token[], end: number): boolean {
  const { surface } = tokens[end - 1]!
  const before = tokens[end - 2]!
  const isInside = /^(?:中|じゅう)$/.test(surface)
  if (/^(?:動詞|助動詞|形容詞)/.test(before.posDetail)) return !isInside
  if (before.pos === '連体詞') return /前|間/.test(surface)
  const isOfNoun = before.surface === 'の'
  const owner = isOfNoun ? end - 2 : end - 1
  const last = tokens[owner - 1]
  if (!last || (isOfNoun ? isInside : surface === 'うち' || !PART_OF_NOUN.test(last.posDetail)))
    return false
  const kind = kindBeforeNi(table, tokens, owner)
  if (/^(?:場所|人)/.test(kind)) return false
  if (isTagged(last, '名詞-サ変接続') || /時|機会/.test(kind)) return true
  return isOfNoun ? !PART_OF_NOUN.test(last.posDetail) : !isInside
}

/** What に stands behind. 二人で tells how, and 二人に to whom. */
function kindBeforeNi(table: GlossTable, tokens: readonly Token[], end: number): string {
  const last = tokens[end - 1]!
  const before = tokens[end - 2]
  if (last.surface === 'か' && /^(?:誰|だれ|どなた)$/.test(before?.surface ?? '')) return '人'
  if (last.surface === '方' && last.reading === 'かた') return '人'
  if (last.surface === '名' && isTagged(before, '名詞-数')) return '人'
  // 三十分 is no 十分.
  const kinds = isTagged(last, '名詞-接尾-助数詞')
    ? (table.get(kindKey(last.surface)) ?? [])
    : kindsOfNoun(table, tokens, end)
  if (OF_EITHER.test(last.surface) && before) return isOfTime(table, tokens, end) ? '時' : '場所'
  return kinds[0] === '様子' && kinds.includes('人') ? '人' : kinds.join('')
}

/** Where 布などで and 布で say the same, the noun ends before など. */
const endOfNoun = (tokens: readonly Token[], particle: number) =>
  /^(?:など|とか|なんか)$/.test(tokens[particle - 1]!.surface) ? particle - 1 : particle

/** The 不具合 of 部品の不具合 is a noun. */
const isAdjective = (tokens: readonly Token[], at: number) =>
  isTagged(tokens[at], '名詞-形容動詞語幹') && !isTagged(tokens[at - 1], '助詞-連体化')

/** で and じゃ, which is では. */
function kindOfDe(table: GlossTable, tokens: readonly Token[], at: number): string | null {
  const { surface, posDetail } = tokens[at]!
  // Only behind adjectives the dictionary knows whether で is a particle or a form of だ.
  const isForm = posDetail === '助動詞' && isAdjective(tokens, at - 1)
  if (isForm || !/^(?:助詞-(?:格|副)助詞|助動詞)/.test(posDetail)) return null
  const kinds = kindsOfNoun(table, tokens, endOfNoun(tokens, at))
  if (kinds.length === 0) return null
  return `助詞-${surface === 'で' ? '格' : '副'}助詞-${kinds.join('')}`
}

/** What に and へ stand behind. */
function kindOfNi(table: GlossTable, tokens: readonly Token[], at: number): string | null {
  const before = tokens[at - 1]!
  if (!isTagged(tokens[at], '助詞-格助詞')) return null
  if (isTagged(before, '名詞-形容動詞語幹')) return '助詞-副詞化'
  if (isTagged(before, '動詞') && !/過ぎ|すぎ/.test(before.surface))
    return `助詞-格助詞-${before.conj === '連用形' ? '目的' : '動詞'}`
  const kind = kindBeforeNi(table, tokens, at)
  if (kind.startsWith('人')) return `助詞-格助詞-人${tokens[at + 1]?.surface === 'は' ? 'は' : ''}`
  return kind.startsWith('時') ? '助詞-格助詞-時' : `助詞-格助詞-一般-${kind}`
}

/**
 * The part of speech of に, へ, で and じゃ, with what it stands behind; null for other words, and
 * behind anything else.
 */
export function particleKind(
  table: GlossTable,
  tokens: readonly Token[],
  at: number,
): string | null {
  if (at === 0) return null
  const surface = tokens[at]?.surface ?? ''
  if (/^[にへ]$/.test(surface)) return kindOfNi(table, tokens, at)
  return /^(?:で|じゃ)$/.test(surface) ? kindOfDe(table, tokens, at) : null
}
