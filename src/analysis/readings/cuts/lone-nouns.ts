import { isTagged, type Token } from '../../tokens'
import { isOneOf, isSaying, type RecutRule, wordOf } from './recut'

// People leave out particles: 毎日水飲んでる. The tokenizer then takes 水 (すい) for the end of a word,
// as in 化粧水.

/** Nouns that end other words too, often read otherwise there: 専門家, 私立校, 中華風. */
const NOUNS =
  '家 車 店 道 歌 人 川 橋 島 手 足 頭 首 水 魚 酒 服 薬 雨 雪 風 箱 袋 米 味 色 形 紙 声 音 顔 体 骨 口 国 目 金 話 ' +
  '馬 犬 虫 草 油 兄 床 端 角 船 石 上 下 外'

/** Words that say when or how, without being tagged so. */
const LIKE_ADVERBS = '一日中 だいたい 大体 普段 ふだん 基本 大抵 たいてい'
const PEOPLE =
  'お母さん お父さん ママ パパ お兄ちゃん お姉ちゃん おばあちゃん おじいちゃん おばさん おじさん 先生 先輩 友達 ' +
  '妹 弟 彼氏 旦那 誰か 子供 子ども'
/** 昨日風が強かった, but 現代風. */
const NAMING = '古代 現代 近代 中世 未来 過去 時間 期間 時代 一番 春 夏 秋 冬 昔'
/** 一日家にいた, but 一日目. */
const COUNTED = '日 度 回 時間 週間 人'

/** Whether no word goes on behind this one. */
function endsWord(last: Token, noun: string): boolean {
  if (isOneOf(COUNTED, last)) return !'目外上下'.includes(noun)
  if (isOneOf(LIKE_ADVERBS, last)) return true
  if (isTagged(last, '名詞-副詞可能'))
    return !(isOneOf(NAMING, last) || /[代間内]$/.test(last.surface))
  if (noun === '風') return false
  if (isOneOf(PEOPLE, last)) return !(noun === '服' && last.surface.startsWith('子'))
  return isTagged(last, '名詞-代名詞') || ['副詞', '動詞'].includes(last.pos)
}

/** 今日車二台, 今日声大丈夫. */
const AFTER_NOUN = ['名詞-数', '名詞-形容動詞語幹', '名詞-代名詞', '名詞-副詞可能']
const TAGS = ['名詞-一般', '名詞-サ変接続', '名詞-非自立-副詞可能']

/** 手洗って; 旅行って is "travelling". */
const CAN_BE_LEFT = '手 水 火 紙 絵 皿 髪 米 魚 服'

/**
 * What is left of a verb behind its noun, and what that is: 本書|いとい|て is 本|書い|とい|て, 魚探|し|て is
 * 魚|探し|て, 茶入れ|と|い|て is 茶|入れ|とい|て.
 */
const VERB_ENDS: readonly (readonly [left: string, end: string, conj: string, then: string])[] = [
  ['いとい', 'い', '連用タ接続', 'とい 動詞-非自立'],
  ['っと い', 'っ', '連用タ接続', 'とい 動詞-非自立'],
  ['と い', '', '連用形', 'とい 動詞-非自立'],
  ['って', 'っ', '連用タ接続', 'て 助詞-接続助詞'],
  ['し', 'し', '連用形', ''],
]

const splitNoun: RecutRule = [
  null,
  (tokens, i, lexicon) => {
    const { surface, posDetail } = tokens[i]!
    if (
      !/^名詞-(?:一般|サ変接続|固有名詞)/.test(posDetail) ||
      !/^[一-龥]{2}[ぁ-ん]?$/.test(surface)
    )
      return null
    for (const [left, end, conj, then] of VERB_ENDS) {
      const pieces = left.split(' ')
      const next = tokens[i + 1 + pieces.length]
      if (pieces.some((piece, k) => tokens[i + 1 + k]?.surface !== piece)) continue
      if (
        left === 'って'
          ? isSaying(next) || !isOneOf(CAN_BE_LEFT, { surface: surface[0]! })
          : !/^(?:[てた]|と[いくこ])/.test(next?.surface ?? '')
      )
        continue
      if (left === 'し' && isTagged(tokens[i], '名詞-サ変接続')) continue
      const noun = wordOf(lexicon, surface[0]!, '名詞-一般')
      const verb = wordOf(lexicon, surface.slice(1) + end, '動詞-自立', conj)
      if (!noun || !verb) continue
      const [word = '', tag = ''] = then.split(' ')
      return {
        count: 1 + pieces.length,
        to: [noun, verb, ...(then ? [wordOf(lexicon, word, tag)] : [])],
      }
    }
    return null
  },
  'いとい っと と って し',
]

/** 水飲みなよ, 爪切りな。 and 水飲みながら: people drink and cut; 無理な is no verb. */
const told: RecutRule = [
  null,
  (tokens, i, lexicon) => {
    const { surface, pos } = tokens[i]!
    const behind = tokens[i + 2]
    const next = tokens[i + 1]?.surface
    if ((next !== 'な' && next !== 'ながら') || pos !== '名詞') return null
    if (next === 'な' && behind && behind.pos !== '記号' && !isOneOf('よ って', behind)) return null
    const [, thing = '', stem = ''] = /^([一-龥]*)([一-龥][ぁ-ん])$/.exec(surface) ?? []
    if (!stem || isOneOf('好き 嫌い', { surface: stem })) return null
    const verb = wordOf(lexicon, stem, '動詞-自立', '連用形')
    const noun = thing ? [wordOf(lexicon, thing, '名詞-一般')] : []
    return verb && { count: 2, to: [...noun, verb, wordOf(lexicon, next, '助詞')] }
  },
  'な ながら',
]

export const LONE_NOUN_RULES: readonly RecutRule[] = [
  told,
  splitNoun,
  [
    NOUNS,
    (tokens, i, lexicon) => {
      const [last, noun, next] = [tokens[i - 1], tokens[i]!, tokens[i + 1]]
      if (!last || !isTagged(noun, '名詞-接尾')) return null
      if (!endsWord(last, noun.surface)) return null
      if (next?.pos === '名詞' && !AFTER_NOUN.some(tag => isTagged(next, tag))) return null
      return {
        count: 1,
        to: [TAGS.map(tag => wordOf(lexicon, noun.surface, tag)).find(word => word) ?? null],
      }
    },
  ],
]
