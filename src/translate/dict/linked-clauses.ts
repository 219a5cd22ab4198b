import { isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { type DictIndex, findEntry } from './entries'

// て joins two clauses. What it says between them shows in what they tell: what is done first, how
// something is done, or why it happens.

/** What the uses of て in scripts/make-zh-gloss/uses/ call each of them. */
const LINKS = { first: '然后', how: '方式', why: '因为', also: '又', ask: '请' }
type Link = keyof typeof LINKS
/** Often only somebody who knows the world can tell. */
type Found = { link: Link; isSure: boolean }

const surely = (link: Link): Found => ({ link, isSure: true })
const likely = (link: Link): Found => ({ link, isSure: false })

const words = (list: string) => new Set(list.split(' '))

/** Nobody does these on purpose, though they have an object. */
const UNWILLED = words(
  [
    'うっかり うっかりする 忘れる 落とす なくす 無くす 失う 逃す 間違える 見逃す 見落とす 切らす 崩す 壊す 痛める ためる さぼる サボる',
    '失敗 骨折 遅刻 故障 寝坊 勘違い 緊張 感動 興奮 混乱 停電 浪人 怪我 けんか ケンカ 喧嘩 衝突 倒産 破損 感染',
  ].join(' '),
)
/** These have none, and are done on purpose. */
const WILLED = words(
  [
    '行く 来る 帰る 戻る 起きる 寝る 座る 立つ 乗る 降りる 歩く 走る 泳ぐ 入る 出る 出かける 経る 過ぎる なる 集まる 並ぶ 泊まる 向かう 通う',
    '働く 休む 遊ぶ 登る 上る 渡る 曲がる 会う 付き合う 住む 引っ越す 越す 急ぐ 黙る 逃げる 隠れる 頑張る 謝る 回る 向く 通る',
    '現れる 頷く うなずく つかまる 浸かる 鳴く 飛ぶ 飛び立つ 笑う 泣く 吠える 転職 卒業 する やる いく くる 寄る 立ち寄る 近づく 移る 移り住む 乗り換える しゃがむ',
    '振り返る 立ち上がる 起き上がる 飛び出す 飛び込む 進む 離れる 去る 暮らす 腰掛ける もたれる 留まる とどまる 残る 登場',
  ].join(' '),
)
/** How one does something else. */
const WAYS = words(
  [
    '黙る 急ぐ 慌てる あわてる 座る 立つ 歩く 走る 並ぶ 混じる 装う 落ち着く 避ける 抱える 抱く 持つ 着る 履く かぶる 使う',
    '続ける 笑う 泣く 無理 込める 合わせる そろえる 揃える 張る つなぐ 背負う 震える 喜ぶ 楽しむ 安心 頑張る 信じる 通す 振る',
  ].join(' '),
)
const WAYS_OF_THINGS =
  /(?:気をつけ|気を付け|音を?立て|責任を?持っ|口を?開け|目を?つぶっ|電気を?つけ|時間を?かけ|一生を?かけ|[上下前後右左内外]にし|[い]と思っ|丸くなっ|くし|面と向かっ|重い腰を上げ|(?:[俺私僕前君彼女族供達]|あなた|あんた|さん|ちゃん|くん|たち)を置い)$/

const FEELINGS =
  /^(?:飽き|困|驚|焦|慌て|疲れ|参[っり]|泣|へこ|凹|落ち込|感動|びっくり|安心|緊張|後悔|苦労|ほっと|気分|悪|嬉し|うれし|悲し|悔し|寂し|怖|痛|辛|つら|きつ|しんど|大変|最悪|無理|恥ずかし|残念|心配|不安|嫌|いや|だる|眠[いかくたけ]|気持ち悪|うんざり|イライラ|むかつ|助か)/
/** Nouns that say what somebody is like: 若くてイケメン. */
const PRAISES = /^(?:イケメン|美人|美男|美形|スリム|スマート)$/
const DENIED = /な[いくか]|ませ[んぬ]|[ぁ-ん]ず$|ね[えぇー]|へん/
/** 見られて, 寝ちゃって, 食べすぎて and 壊れていて. */
const BEFALLS =
  /(?:ちゃ|じゃ|しま|ちま)[っいう]|(?:[わかがさたなばまら]れ|られ)(?:$|た)|(?:すぎ|過ぎ|かね)$|[てで]い$/
const ASKED = /(?:ください|下さい|なさい|ましょう|ほしい|たい|[おこそとのほもよろごぞど]う)$/
/** 始めて、もう三年になる */
const SINCE =
  /^、?(?:もう|まだ|ちょうど|はや|早|すぐ)*(?:[\d０-９一二三四五六七八九十何半数]+(?:年|か月|ヶ月|カ月|日|週間|時間)|どの?くらい|久し)(?:以上|近く|ほど|くらい|半)*(?:に?な[りるっ]|が?(?:経|た[ちつっ])|目|です|だ|い|。|$)/
/** What comes in only comes before the rest. */
const NEWS = /(?:連絡|電話|知らせ|話|依頼|注文|結果)が(?:あっ|来|入っ|返ってき|届い)$/
/** 日本に来て一番驚いた */
const FIRST_OF_ALL = /^、?(?:一番|いちばん|最初|まず|初めて)/

/** Of 貸してって言った, 取って、あ、箸も and 写させて、おごるから each asks for something. */
const ASKS_FIRST = /^(?:って(?:言|い[うっ]|頼|お願|せが)|、(?:あ、|はい|お願い|頼む|早く))/
const PROMISES = /^、[^。]*から[。！]*$/
/** 先に食べといて、すぐ行くから */
const PREPARES = /(?:[とど]|[てで]お)い$/
/** ねえ起きて、外真っ白だよ and こっち来て、一緒に食べよう, but これ見て、泣いたよ or 泣いちゃって. */
const CALLS =
  /^(?:(?:ねえ|ねぇ|ほら|おい|ちょっと|早く|はやく|お願い|みんな|これ|それ|あれ|こっち|気を?|[ァ-ヶー]{2,4}|お[母父姉兄]さん)、?)*(?:見|来|起き|聞い|どい|つけ|待っ|急い|助け|やめ|逃げ|開け)$/
const HAPPENED = /(?:た|[一-龥]んだ|[ちじ]ゃって)[よねのなさ]*[。！]?$/
const ASKS_IN_CHINESE = /请|吧|快|别|帮|把|[给让]我/

/** The last clause of 然后去了医院 tells what happened, and asks nobody. */
const TELLS_IN_CHINESE =
  /(?:(?<![好行算够为])了|然后|后来|之后|于是|接着|结果|时候)[^，。！？]*[，。]?$/
const ASKS_ME_IN_CHINESE = /[诉借陪等叫教听]我|一下|！$/

const isPredicate = ({ posDetail }: Word, next: Word | undefined) =>
  /^(?:動詞|形容詞)/.test(posDetail)
    ? // 口を開いた妻 tells of the wife.
      !/^名詞(?!-(?:非自立|接尾)-助動詞語幹)/.test(next?.posDetail ?? '') || next?.surface === 'ん'
    : /^名詞-(?:形容動詞語幹|サ変接続|ナイ形容詞|一般)/.test(posDetail) &&
      (!next || /^(?:助動詞|記号|助詞-(?:終助詞|接続助詞))/.test(next.posDetail))

/** Whether somebody does it because he wants to. */
function isWilled(word: Word, entries: DictIndex): boolean {
  const { lemma, posDetail, surface } = word
  if (!posDetail.startsWith('動詞') || UNWILLED.has(lemma) || BEFALLS.test(surface)) return false
  const kinds = findEntry(entries, word)?.tags.join(' ') ?? ''
  // 味をなじませる
  const isMade = /[わかがさたなばまら]せ/.test(surface)
  return WILLED.has(lemma) || isMade || !/ vi\b/.test(kinds) || / vt\b/.test(kinds)
}

function linkAt(line: AnalyzedLine, at: number, entries: DictIndex): Found | null {
  const before = line.words[at - 1]
  const others = line.words.slice(at + 1)
  const end = others.findIndex(({ surface }) => /^[。．.！!？?…」』♪]/.test(surface))
  const behind = end < 0 ? others : others.slice(0, end)
  if (!before || behind.every(({ pos }) => pos === '記号' || pos === '助詞')) return null
  const next = behind.find((word, i) => isPredicate(word, behind[i + 1]))
  const said = behind.map(({ surface }) => surface).join('')
  const isDenied =
    next !== undefined &&
    (next.lemma === 'ない' || DENIED.test(next.surface)) &&
    !/しか|ずに/.test(said.slice(0, said.indexOf(next.surface) + next.surface.length + 1))
  const isFelt = FEELINGS.test(next?.surface ?? '')
  const isAsked =
    PROMISES.test(said) &&
    (PREPARES.test(before.surface) || ASKS_IN_CHINESE.test(line.chinese ?? ''))
  const ahead = line.words
    .slice(0, at)
    .map(({ surface }) => surface)
    .join('')
    .replace(/^.*[。！？!?…」』]/s, '')
  const isCall = said.startsWith('、') && CALLS.test(ahead) && !HAPPENED.test(said)
  // 取って取って！
  const isRepeated = said.replace(/[。！!]+$/, '') === before.surface + line.words[at]!.surface
  if (ASKS_FIRST.test(said) || isAsked || isCall || isRepeated) return surely('ask')
  if (SINCE.test(said)) return surely('first')
  if (isTagged(before, '形容詞')) {
    // 安くておいしい and 腰が低くて話しやすい, but うるさくて、鼻声だ and 薄くて詳しくなる.
    const joined = behind.find(
      ({ posDetail, surface }) =>
        /^(?:動|形容|名詞-形容動)詞/.test(posDetail) || PRAISES.test(surface),
    )
    const isQuality =
      PRAISES.test(joined?.surface ?? '') ||
      /^(?:形容詞.*[^く]|名詞-形容動詞.*|動詞.*(?:やす|にく)い)$/.test(
        `${joined?.posDetail}${joined?.surface}`,
      )
    const isGood = isQuality && !FEELINGS.test(joined!.surface) && !DENIED.test(joined!.surface)
    return surely(isGood && !said.startsWith('、') ? 'also' : 'why')
  }
  if (DENIED.test(before.surface)) return surely('why')
  // 病気で行けない, but 十キロで、心配はない.
  const isUnable = isDenied && /[きえけげせてねべめれ](?:な|ませ)/.test(next.surface)
  if (!isTagged(before, '動詞'))
    return surely(isUnable || isFelt || FEELINGS.test(before.surface) ? 'why' : 'first')
  const clause = line.words
    .slice(Math.max(0, at - 3), at)
    .map(({ surface }) => surface)
    .join('')
  // 手が震えて is why.
  const isWay =
    WAYS.has(before.lemma) && !BEFALLS.test(before.surface) && line.words[at - 2]?.surface !== 'が'
  if (isWay || WAYS_OF_THINGS.test(clause)) return surely(isFelt ? 'why' : 'how')
  const isOfThing = line.words[at - 2]?.surface === 'を' && !UNWILLED.has(before.lemma)
  const isWilledToo = isOfThing && !BEFALLS.test(before.surface)
  if (!(isWilledToo || isWilled(before, entries)) || /が出$/.test(clause))
    return likely((next && ASKED.test(next.surface)) || NEWS.test(clause) ? 'first' : 'why')
  return likely((isDenied || isFelt) && !FIRST_OF_ALL.test(said) ? 'why' : 'first')
}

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
  if (parts.length === 1 || !joins || !/^[てで]$/.test(word.surface)) return uses
  const at = line.words.findIndex(({ start }) => start === word.start)
  const found = linkAt(line, at, entries)
  const chinese = line.chinese ?? ''
  const isTold =
    TELLS_IN_CHINESE.test(chinese) &&
    !ASKS_IN_CHINESE.test(chinese) &&
    !ASKS_ME_IN_CHINESE.test(chinese)
  if (!found && isTold) return parts.filter(part => !part.startsWith(LINKS.ask)).join('；')
  // 繰り返しで飽きた tells why; what else it may be depends on the noun.
  const isOfNoun = uses.startsWith('用')
  if (isOfNoun && (found?.link !== 'why' || line.words[at + 1]?.surface !== '、')) return uses
  const meant = found && [...told, ...parts].find(part => part.includes(LINKS[found.link]))
  if (!meant) return main
  return found.isSure ? meant : [meant, ...parts.filter(part => part !== meant)].join('；')
}
