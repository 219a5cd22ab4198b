import { isTagged, type Token, textOf } from '@/analysis/tokens'
import { isNounPredicate } from './noun-predicate'
import { prepositionOf } from './preposition'
import { type GlossTable, kindKey } from './words'

// 母に, 夏に, 取りに and 静かに: what particles say depends on what they stand behind.

/** Of a time or of a place, as what they belong to: 食事の前 and 駅の前, 会議中 and 世界中. */
const OF_EITHER = /^(?:前|まえ|前後|うち|中|じゅう|途中|間|あいだ)$/

const PART_OF_NOUN = /^(?:名詞|接頭詞)/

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
  // 歩き方, but 農家の方
  if (last.surface === '方' && last.reading === 'かた' && isTagged(last, '名詞-接尾'))
    return ['手段']
  let start = end - 1
  while (start > 0 && end - start < 4 && PART_OF_NOUN.test(tokens[start - 1]!.posDetail)) start--
  const name = textOf(tokens.slice(start, end))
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
  // 農家の方, but 育て方
  if (last.surface === '方' && last.reading === 'かた' && !isTagged(last, '名詞-接尾')) return '人'
  if (last.surface === '名' && isTagged(before, '名詞-数')) return '人'
  // 三十分 is no 十分.
  const kinds = isTagged(last, '名詞-接尾-助数詞')
    ? (table.get(kindKey(last.surface)) ?? [])
    : kindsOfNoun(table, tokens, end)
  if (OF_EITHER.test(last.surface) && before) return isOfTime(table, tokens, end) ? '時' : '場所'
  // 馬で行く tells by what means, and 馬に蹴られる by whom.
  return /^(?:様子|手段)$/.test(kinds[0] ?? '') && kinds.includes('人') ? '人' : kinds.join('')
}

/** Where 布などで and 布で say the same, the noun ends before など. */
const endOfNoun = (tokens: readonly Token[], particle: number) =>
  /^(?:など|とか|なんか)$/.test(tokens[particle - 1]!.surface) ? particle - 1 : particle

/** The 不具合 of 部品の不具合 is a noun. */
const isAdjective = (tokens: readonly Token[], at: number) =>
  isTagged(tokens[at], '名詞-形容動詞語幹') && !isTagged(tokens[at - 1], '助詞-連体化')

/** 行くで is said in Osaka, and いいじゃない denies nothing. */
const isBehindClause = (tokens: readonly Token[], at: number) => {
  const { surface, posDetail, conj = '' } = tokens[at - 1]!
  return (
    (/^(?:動詞|形容詞|助動詞)/.test(posDetail) && /^(?:音便)?基本形/.test(conj)) ||
    /^(?:やん|ねん|へん|あかん|っていう|という)$/.test(surface)
  )
}

/** 無茶苦茶じゃない denies nothing where the translation is 太离谱了吧. */
const isAskedBack = (tokens: readonly Token[], at: number, chinese: string) =>
  /^(?:ない|ねえ|ねぇ|ねー)$/.test(tokens[at + 1]?.surface ?? '') &&
  /^(?:$|[。．.！!？?…」』]|の?か|です|の[。？]?$)/.test(textOf(tokens.slice(at + 2, at + 4))) &&
  chinese !== '' &&
  !/[不没别未非无勿莫]/.test(chinese)

/** 素人でも分かる is 外行也懂, and 証拠でもあるのか only 有证据吗. */
const isExample = (chinese: string) => chinese !== '' && !/[也都]|即使|哪怕|就算|就连/.test(chinese)

/** で and じゃ, which is では. */
function kindOfDe(
  table: GlossTable,
  tokens: readonly Token[],
  at: number,
  chinese: string,
): string | null {
  const { surface, posDetail } = tokens[at]!
  if (isBehindClause(tokens, at)) return '助詞-文末'
  if (surface === 'じゃ' && isAskedBack(tokens, at, chinese)) return '助詞-反問'
  // Only behind adjectives the dictionary knows whether で is a particle or a form of だ.
  const isForm = posDetail === '助動詞' && isAdjective(tokens, at - 1)
  if (isForm || !/^(?:助詞-(?:格|副)助詞|助動詞)/.test(posDetail)) return null
  if (tokens[at + 1]?.surface === 'も' && isExample(chinese)) return '助詞-例'
  const end = endOfNoun(tokens, at)
  const kinds = kindsOfNoun(table, tokens, end)
  const told = surface === 'で' ? prepositionOf(table, tokens, end, chinese) : null
  if (told === '是') return '助動詞-述語'
  // 因为外面有人 has no reason that is outside.
  if (told && !(told === '因' && /^[場時]/.test(kinds[0] ?? '')))
    return `助詞-訳-${told}${kinds.join('')}`
  if (surface === 'で' && isNounPredicate(tokens, at)) return `助動詞-述語-${kinds.join('')}`
  if (kinds.length === 0) return null
  return `助詞-${surface === 'で' ? '格' : '副'}助詞-${kinds.join('')}`
}

/** What に and へ stand behind. */
function kindOfNi(table: GlossTable, tokens: readonly Token[], at: number): string | null {
  const before = tokens[at - 1]!
  if (!isTagged(tokens[at], '助詞-格助詞')) return null
  if (isTagged(before, '名詞-形容動詞語幹')) return '助詞-副詞化'
  // もつれにもつれて
  const isStem = isTagged(before, '動詞') && before.conj === '連用形'
  if (isStem && tokens[at + 1]?.lemma === before.lemma) return '助詞-格助詞-重'
  if (isTagged(before, '動詞') && !/過ぎ|すぎ/.test(before.surface))
    return `助詞-格助詞-${before.conj === '連用形' ? '目的' : '動詞'}`
  const kind = kindBeforeNi(table, tokens, at)
  if (kind.startsWith('人')) return `助詞-格助詞-人${tokens[at + 1]?.surface === 'は' ? 'は' : ''}`
  return kind.startsWith('時') ? '助詞-格助詞-時' : `助詞-格助詞-一般-${kind}`
}

const ASKS = /^(?:[てで]|ください|下さい|ちょうだい)$/
/** What goes on by itself, so that あるな forbids nothing. */
const UNWILLED =
  /^(?:[あな]る|いる|.*(?:[出で来き]る|[分わ]かる|違う|困る|れる|える|[過す]ぎる|ない|たい))$/

/** 待て, 待って and 待つな */
function isOrder(tokens: readonly Token[], at: number): boolean {
  const { surface, posDetail, conj = '' } = tokens[at]!
  const before = tokens[at - 1]
  if (surface === 'な' && posDetail === '助詞-終助詞')
    return isTagged(before, '動詞') && !UNWILLED.test(before!.surface)
  return conj.startsWith('命令') || (ASKS.test(surface) && /^(?:動詞|助詞-接続)/.test(posDetail))
}

/**
 * What って stands behind: 頭 nothing or the end of a sentence, 引 what can only be quoted, such as
 * 「はい」, ありがとう or 誰が, 名 a name, 令 what somebody is to do, 過 what was done, as in 泣いたって,
 * and 文 anything else that is said.
 */
function kindOfTte(tokens: readonly Token[], at: number): string {
  const isAfterPause = tokens[at - 1]?.surface === '、'
  const end = isAfterPause ? at - 1 : at
  const last = tokens[end - 1]
  if (!last || /^[。．.？?！!…]/.test(last.surface)) return '頭'
  const { surface, posDetail, conj } = last
  if (/^(?:記号-括弧閉|感動詞|助詞-(?:格助詞|係助詞|副詞化))/.test(posDetail)) return '引'
  if (isOrder(tokens, end - 1)) return '令'
  // 取り寄せってできますか
  const isStem = isTagged(last, '動詞') && conj === '連用形'
  if (surface === 'かも') return '文'
  if (isStem || /^(?:名詞|副詞|助詞-(?:副助詞$|並立)|記号-アルファベット)/.test(posDetail))
    return '名'
  const isDone = /^[ただ]$/.test(surface) && isTagged(tokens[end - 2], '動詞')
  return isDone ? '過' : '文'
}

/** そうと知らず is no way to do something, as ゆっくりと is. */
const NO_WAY = /^(?:[そこあど]う|ありがとう|いつも|また|もう|まさか|いざ|なんだ)$/

/**
 * What と stands behind: 頭, 引 and 名 as of って, 人 somebody, 並 one of several things, 様 a way to do
 * something, 志 what one means to do, 述 what can only be quoted, such as 食べた, and 文 what may also be
 * a condition, such as 食べる.
 */
function kindOfTo(table: GlossTable, tokens: readonly Token[], at: number): string {
  const last = tokens[at - 1]
  if (!last) return '頭'
  const { surface, posDetail, conj = '' } = last
  if (/^(?:記号-(?!アルファベット)|感動詞|フィラー)/.test(posDetail)) return '引'
  if (surface === 'う' && posDetail === '助動詞')
    return /^(?:だろ|でしょ)$/.test(tokens[at - 2]?.surface ?? '') ? '述' : '志'
  if (/^(?:動詞|形容詞|助動詞)/.test(posDetail) || surface === 'じゃ')
    return /^(?:音便)?基本形/.test(conj) && surface !== 'た' ? '文' : '述'
  const isWay = posDetail.startsWith('副詞') || isTagged(tokens[at], '助詞-副詞化')
  if (isWay && !NO_WAY.test(surface)) return '様'
  const isSomebody = surface === 'か' && /^(?:誰|だれ|何|どこ)$/.test(tokens[at - 2]?.surface ?? '')
  if (isSomebody) return '人'
  if (/^(?:助詞-(?:終|接続|副助詞／)|接続詞)/.test(posDetail)) return '述'
  if (isTagged(tokens[at], '助詞-並立')) return '並'
  return kindsOfNoun(table, tokens, at)[0] === '人' ? '人' : '名'
}

/**
 * The part of speech of に, へ, で, じゃ, と, って, だって, なんか and まで, with what it stands behind; null for
 * other words, and behind anything else.
 */
export function particleKind(
  table: GlossTable,
  tokens: readonly Token[],
  at: number,
  chinese = '',
): string | null {
  const surface = tokens[at]?.surface ?? ''
  if (surface === 'って' && isTagged(tokens[at], '助詞-格助詞'))
    return `助詞-って-${kindOfTte(tokens, at)}`
  if (surface === 'と' && isTagged(tokens[at], '助詞'))
    return `助詞-と-${kindOfTo(table, tokens, at)}`
  if (at === 0) return null
  if (surface === 'だって') return `助詞-だって-${kindsOfNoun(table, tokens, at).join('')}`
  if (surface === 'でも' && chinese !== '' && isTagged(tokens[at - 1], '名詞'))
    return `助詞-${isExample(chinese) ? '例' : '也'}-${kindsOfNoun(table, tokens, at).join('')}`
  // 証拠|で|も
  const isOfDemo = surface === 'も' && tokens[at - 1]!.surface === 'で'
  if (isOfDemo && isTagged(tokens[at - 2], '名詞') && isExample(chinese)) return '助詞-例'
  if (surface === 'なんか') {
    const [kind = ''] = kindsOfNoun(table, tokens, at)
    return /[人時]/.test(kind) ? `助詞-なんか-${kind}` : null
  }
  // 皿まで洗った says how much was done, and 駅まで and 夜まで how far.
  if (surface === 'まで' && /^名詞-(?:一般|サ変接続|接尾-一般)/.test(tokens[at - 1]!.posDetail)) {
    const [kind = ''] = kindsOfNoun(table, tokens, at)
    return `助詞-まで-${/[所時]/.test(kind) ? kind : '物'}`
  }
  if (/^[にへ]$/.test(surface)) return kindOfNi(table, tokens, at)
  return /^(?:で|じゃ)$/.test(surface) ? kindOfDe(table, tokens, at, chinese) : null
}
