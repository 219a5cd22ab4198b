import { isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import { type DictIndex, findEntry } from '../entries'

// Whether a verb is done on purpose, happens to somebody, or is a feeling.

const words = (list: string) => new Set(list.split(' '))

/** Verbs with an object that nobody does on purpose. */
const INVOLUNTARY = words(
  [
    'うっかり うっかりする ついてる 忘れる 落とす なくす 無くす 失う 逃す 間違える 見逃す 見落とす 切らす 崩す 壊す 痛める ためる さぼる サボる',
    '失敗 骨折 遅刻 故障 寝坊 勘違い 緊張 感動 興奮 混乱 停電 浪人 怪我 けんか ケンカ 喧嘩 衝突 倒産 破損 感染',
  ].join(' '),
)
/** Verbs without an object that are done on purpose. */
const VOLITIONAL = words(
  [
    '行く 来る 帰る 戻る 起きる 寝る 座る 立つ 乗る 降りる 歩く 走る 泳ぐ しまう 入る 出る 出かける 経る 過ぎる なる 集まる 並ぶ 泊まる 向かう 通う',
    '働く 休む 遊ぶ 登る 上る 渡る 曲がる 会う 付き合う 住む 引っ越す 越す 急ぐ 黙る 逃げる 隠れる 頑張る 謝る 回る 向く 通る',
    '現れる 頷く うなずく つかまる 浸かる 鳴く 飛ぶ 飛び立つ 笑う 泣く 吠える 転職 卒業 する やる いく くる 寄る 立ち寄る 近づく 移る 移り住む 乗り換える しゃがむ',
    '振り返る 立ち上がる 起き上がる 飛び出す 飛び込む 進む 離れる 去る 暮らす 腰掛ける 腰かける もたれる 留まる とどまる 残る 登場 終わる 覚める 目覚める 明ける',
  ].join(' '),
)

/** Forms for what happens to somebody: 見られて, 寝ちゃって, 食べすぎて and 壊れていて. */
export const BEFALLS =
  /.(?:ちゃ|じゃ|しま|ちま)[っいう]|(?:[わかがさたなばまら]れ|られ)(?:$|た)|.(?:すぎ|過ぎ|かね)$|[てで]い$/

/** Feelings, and what causes them: 疲れて, 怖くて, 残念で and 叱られて. */
export const FEELINGS =
  /^(?:飽き|困|驚|焦(?!が)|慌て|疲れ|参[っり]|泣|へこ|凹|落ち込|感動|びっくり|安心|緊張|後悔|苦労|ほっと|気分|悪|嬉し|うれし|悲し|悔し|寂し|怖|痛|辛|つら|きつ|しんど|大変|最悪|無理|恥ずかし|残念|心配|不安|嫌|いや|だる|眠[いかくたけ]|気持ち悪|うんざり|イライラ|むかつ|助か|怒ら|叱ら)/

/** 食べない, 食べません, 食べず and 食べへん, but not つなぐ. */
export const NEGATIVE = /(?<!つ)な[いくか]|ませ[んぬ]|[ぁ-ん]ず$|ね[えぇー]|へん/

/** 言われて, but not 分かれて */
export const isPassive = ({ surface, lemma }: Word) =>
  /(?:[わかがさたなばまら]れ|られ)$/.test(surface) && lemma !== `${surface}る`

/** Whether the verb is done on purpose. With an object it mostly is: 道を曲がって. */
export function isVolitional(word: Word, entries: DictIndex, hasObject = false): boolean {
  const { lemma, surface } = word
  if (!isTagged(word, '動詞') || INVOLUNTARY.has(lemma) || BEFALLS.test(surface)) return false
  // 味をなじませる
  const isMade = /[わかがさたなばまら]せ/.test(surface)
  if (hasObject || isMade || VOLITIONAL.has(lemma)) return true
  const codes = findEntry(entries, word)?.tags.join(' ') ?? ''
  return !/ vi\b/.test(codes) || / vt\b/.test(codes)
}
