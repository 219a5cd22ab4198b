import { isTagged, textOf } from '@/analysis/tokens'
import { groupWords, type Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { type DictIndex, findEntry } from './entries'

// て joins two clauses. What it says between them shows in what they tell: what is done first, how
// something is done, or why it happens.

/** What the uses of て in scripts/make-zh-gloss/uses/ call each of them. */
const LINKS = {
  first: '然后',
  how: '方式',
  why: '因为',
  also: '又',
  ask: '请',
  open: '没说完',
  on: '接着',
  very: '不得了',
}
type Link = keyof typeof LINKS
/** Often only somebody who knows the world can tell. */
type Found = { link: Link; isSure: boolean }

const surely = (link: Link): Found => ({ link, isSure: true })
const likely = (link: Link): Found => ({ link, isSure: false })

const words = (list: string) => new Set(list.split(' '))

/** Nobody does these on purpose, though they have an object. */
const UNWILLED = words(
  [
    'うっかり うっかりする ついてる 忘れる 落とす なくす 無くす 失う 逃す 間違える 見逃す 見落とす 切らす 崩す 壊す 痛める ためる さぼる サボる',
    '失敗 骨折 遅刻 故障 寝坊 勘違い 緊張 感動 興奮 混乱 停電 浪人 怪我 けんか ケンカ 喧嘩 衝突 倒産 破損 感染',
  ].join(' '),
)
/** These have none, and are done on purpose. */
const WILLED = words(
  [
    '行く 来る 帰る 戻る 起きる 寝る 座る 立つ 乗る 降りる 歩く 走る 泳ぐ しまう 入る 出る 出かける 経る 過ぎる なる 集まる 並ぶ 泊まる 向かう 通う',
    '働く 休む 遊ぶ 登る 上る 渡る 曲がる 会う 付き合う 住む 引っ越す 越す 急ぐ 黙る 逃げる 隠れる 頑張る 謝る 回る 向く 通る',
    '現れる 頷く うなずく つかまる 浸かる 鳴く 飛ぶ 飛び立つ 笑う 泣く 吠える 転職 卒業 する やる いく くる 寄る 立ち寄る 近づく 移る 移り住む 乗り換える しゃがむ',
    '振り返る 立ち上がる 起き上がる 飛び出す 飛び込む 進む 離れる 去る 暮らす 腰掛ける 腰かける もたれる 留まる とどまる 残る 登場 終わる 覚める 目覚める 明ける',
  ].join(' '),
)
/** How one does something else. */
const WAYS = words(
  [
    '黙る だまる 急ぐ 慌てる あわてる 座る 立つ 歩く 走る 並ぶ 混じる 装う 落ち着く 避ける 抱える 抱く 持つ 着る 履く かぶる 使う',
    '続ける 笑う 泣く 生きる かしこまる 畏まる 遠回り 無理 込める 合わせる そろえる 揃える 張る つなぐ 背負う 震える 喜ぶ 楽しむ 安心 頑張る 信じる 通す',
  ].join(' '),
)
const WAYS_OF_THINGS =
  /(?:(?:直接|実際に|じかに)会っ|(?:^|[はもにで、])間違え|(?:の|こと|時間|我|寝食)[をも]?忘れ|[そこあ]う言っ|無理し|気をつけ|気を付け|音を?立て|責任を?持っ|口を?開け|目を?つぶっ|電気を?つけ|時間を?かけ|ふりを?し|(?:首|頭|手|尾|しっぽ|尻尾|旗)を?振っ|一生を?かけ|[上下前後右左内外]にし|[い]と思っ|丸くなっ|くし|面と向かっ|重い腰を上げ|(?:[俺私僕前君彼女族供達]|あなた|あんた|さん|ちゃん|くん|たち)を置い)$/

/** 気になる点が二つありまして、一つは…: what is so only comes before the rest. */
const IS_SO = /(?:^|[てで])(?:あっ|ありまし|ございまし|い|いまし|おり|おりまし|まし)$/

const FEELINGS =
  /^(?:飽き|困|驚|焦(?!が)|慌て|疲れ|参[っり]|泣|へこ|凹|落ち込|感動|びっくり|安心|緊張|後悔|苦労|ほっと|気分|悪|嬉し|うれし|悲し|悔し|寂し|怖|痛|辛|つら|きつ|しんど|大変|最悪|無理|恥ずかし|残念|心配|不安|嫌|いや|だる|眠[いかくたけ]|気持ち悪|うんざり|イライラ|むかつ|助か|怒ら|叱ら)/
/** 喉が痛くて、熱もある */
const HAS_TOO =
  /^、[^、はがを]{1,3}(?<!ど|何|なに|誰)も(?!う)(?![^、]*な[いくか])[^、]*[るたす](?:んです|んだ)?[。！]*$/
/** 暗くて、狭い is 又暗又窄. */
const SAYS_BOTH = /又[^，]{1,3}，?[^，]{0,4}又|既.+又/
/** Nouns that say what somebody is like: 若くてイケメン. */
const PRAISES = /^(?:イケメン|美人|美男|美形|スリム|スマート)$/
const DENIED = /(?<!つ)な[いくか]|ませ[んぬ]|[ぁ-ん]ず$|ね[えぇー]|へん/
/** 見られて, 寝ちゃって, 食べすぎて and 壊れていて. */
const BEFALLS =
  /.(?:ちゃ|じゃ|しま|ちま)[っいう]|(?:[わかがさたなばまら]れ|られ)(?:$|た)|.(?:すぎ|過ぎ|かね)$|[てで]い$/
const ASKED = /(?:ください|下さい|なさい|ましょう|ほしい|たい|[おこそとのほもよろごぞど]う)$/
/** 始めて、もう三年になる */
const SINCE =
  /^、?(?:もう|まだ|ちょうど|はや|早|すぐ)*(?:[\d０-９一二三四五六七八九十何半数]+(?:年|か月|ヶ月|カ月|日|週間|時間|分|秒)|どの?くらい|久し)(?:以上|近く|ほど|くらい|半)*(?:に?な[りるっ]|が?(?:経|た[ちつっ])|目|で|だ|い|。|$)/
/** 読み終えて、泣いた */
const DONE_WITH = /[いきぎしちにびみりえけげせてねべめれ](?:終え|終わっ|おわっ)$/
/** 値上がりを受けて, but 試験を受けて */
const MOVED_BY =
  /(?<!試験|テスト|検査|検診|診断|面接|授業|講義|手術|治療|診察|レッスン|研修|声援|応援|拍手|歓迎|祝福|光|日差し|風)を受け$/
/** 子どもが熱を出して、休んだ */
const ILL =
  /(?:熱|風邪|腹|体調|骨|腰|足|膝|喉)を?(?:出し|ひい|引い|壊し|こわし|崩し|折っ|痛め|くじい)$/
/** What comes in only comes before the rest. */
const NEWS = /(?:連絡|電話|知らせ|話|依頼|注文|結果)が(?:あっ|来|入っ|返ってき|届い)$/
/** 日本に来て一番驚いた, 沈黙が流れて、ようやく口を開いた */
const FIRST_OF_ALL = /^、?(?:[こそ]れが|一番|いちばん|最初|まず|初めて|ようやく|やっと|やがて)/

/** Behind a whole sentence て may tell how that is done. */
const TOLD_AHEAD = /(?:た|ます)[よねのわ]*、[^、]*$/

/** Of 貸してって言った, 取って、あ、箸も and 食べてって、遠慮しないで each asks for something. */
const ASKS_FIRST =
  /^(?:[ねよ]?って(?:言|い[うっ]|頼|お願|せが|メール|LINE|連絡|書|送)|、(?:あ、|はい|お願い|頼む|早く|[^、。]*ないで[よね]*[。！]*$))/
/** 安静点，宝宝在睡觉呢 */
const ORDERS_FIRST = /(?:^|[，诶喂哎啊])(?:安静|等(?!到)|先(?![生前])|快(?![要到乐])|住手|停下)/
/** 有事就打电话，我马上去 */
const TURNS_TO_ME = /，[我马正]/
/** 先に食べといて、すぐ行くから */
const PREPARES = /(?:[とど]|[てで]お)い$/
/** ねえ起きて、外真っ白だよ and こっち来て、一緒に食べよう, but これ見て、泣いたよ or 泣いちゃって. */
const CALLS =
  /^(?:(?:ねえ|ねぇ|ほら|おい|でも|ちょっと|早く|はやく|お願い|みんな|これ|それ|あれ|こっち|気を?|[ァ-ヶー]{2,4}|お[母父姉兄]さん)、?)*(?:見|来|起き|聞い|どい|つけ|待っ|急い|助け|やめ|逃げ|開け)$/
const HAPPENED =
  /(?:(?<!すい|空い|疲れ|つかれ|乾い|飽き)た|[一-龥]んだ|[ちじ]ゃって)[よねのなさ]*[。！]?$/
const ASKS_IN_CHINESE = /请|吧|快|别|帮|把|[给让]我/

/** What was given, what one felt and what is so is told: 教えてくれて, 無理だと思って, 用事があって. */
const TOLD =
  /(?:くれ|くださっ|下さっ|もらっ|いただい|頂い|まし|でし|らっしゃっ|すぎ|過ぎ|[とてを]思っ|なってき|かね|たがっ|違っ|(?:思い|言い)出し|熱を?出し|がし|がしてき|[ただ]りも?し|(?<![一-龥])あっ)$/
/** 言われて, but not 分かれて */
const isPassive = ({ surface, lemma }: Word) =>
  /(?:[わかがさたなばまら]れ|られ)$/.test(surface) && lemma !== `${surface}る`
/** 昨日ね、駅まで走って。 */
const STORY =
  /^(?:で、|それで|そしたら|結局|気づいたら|(?:昨日|きのう|一昨日|今週|先週|先月|去年|昔|今朝|この[前間]|さっき|最初)(?:の[朝昼夜晩])?(?:です)?[ねさはに]?、)|が(?:昨日|きのう|今朝|さっき)、/
const URGES =
  /もっと|早く|さっさと|ちゃんと|しっかり|もう(?:少し|ちょっと)|いいから|どうぞ|頼むから|お願い|ないうちに|誰か(?!が)|ことにし$/
/** 最初に来た人が開けて */
const PERSON = /(?:人|方|誰か|君|お前|あなた|あんた)$/
/** ごめん、待たせて and よかったね、会えて */
const FEELS_FIRST =
  /^(?:(?:ごめん|すみません|すいません|すまない|申し訳|悪い(?!こと|人|やつ|夢)|悪かった|ありがと|感謝|よかった|良かった|うれし|嬉し|残念|びっくり|最悪)[^、]{0,8}|[^、]{0,6}いい(?:よ?な[あぁー]*|よね))、/
const FAVOURS =
  /^(?:許す|待つ|貸す|教える|手伝う|見逃す|どく|やめる|信じる|助ける|代わる|見せる|取る|開ける|閉める|通す)$/
const ASKS_AT_END =
  /(?<![邀申聘宴])请(?![求假客示])|吧$|(?<!很)快(?![要到乐来])|别(?![的人处])|不要|[系诉叫等给让陪借教带帮跟]我(?!很)|帮[个忙]|加油|保重|[信救放]我|原谅我|(?<!不)小心|注意|求你|免得|就[好行]$|^去(?![年了])|(?<!了)一下(?!子)|([问看等试听想量让找])一?\1|(?<![我就])把(?!.*了$)/
const TELLS_AT_END =
  /^又|却|(?<![好行算够为除过]|把[^，]*)了(?![没解再就先来联打]|[^，]{1,3}就)|过头?$|呢$|居然|竟|来的$|^(?:[我他她它很真太]|好(?!好)|有点|因为|所以|结果|觉得)/

/** 保証人になって is 给我当担保人. */
const BECOMES_FOR_ME = /(?:[给跟]我|当|做)(?![^，]*了)/

/** 手伝って|一人じゃ無理, where captions also have 重曹を入れて|お酢をかける. */
const ASKS_OUTRIGHT =
  /(?<![邀申聘宴])请(?![求假客示])|吧$|^(?:快(?![要到乐来])|别(?![的人处]))|不要|[诉叫等给让陪借教带帮跟]我(?!很|.*[了过])|帮[个忙]|欢迎|加油|保重|求你|[信救放]我|原谅我|^你(?!.*了)|([问看等试听想猜])一?\1/
const asksOutright = (line: AnalyzedLine, at: number, entries: DictIndex) =>
  linkAtEnd(line, at, '', entries) === 'ask' &&
  (/(?:[とど]い|[てで]おい|[てで]っ)$/.test(line.words[at - 1]!.surface) ||
    ASKS_OUTRIGHT.test(chineseAtEnd(line, at + 1)))

/** What the translation says at the end of the sentence that ends at `end`. */
function chineseAtEnd({ words, chinese = '' }: AnalyzedLine, end: number): string {
  const sentencesOf = (text: string) => text.split(/[。．.！!？?…」』”♪]+/).filter(Boolean)
  const clausesOf = (text: string) => text.split(/[，、； ]/)
  const said = sentencesOf(chinese)
  const all = textOf(words)
  const ahead = textOf(words.slice(0, end))
  if (said.length === sentencesOf(all).length)
    return clausesOf(said[sentencesOf(ahead).length - 1] ?? '').at(-1)!
  // 伝えて。帰ってこいって。 may be one sentence in Chinese.
  const clauses = said.flatMap(clausesOf)
  return clauses[Math.ceil((clauses.length * ahead.length) / all.length) - 1] ?? ''
}

/** What て says at the end of a sentence: 取って asks for something, and 雨が降って leaves the rest open. */
function linkAtEnd(line: AnalyzedLine, at: number, behind: string, entries: DictIndex): Link {
  const before = line.words[at - 1]!
  const { surface, lemma } = before
  if (behind.startsWith('よ') || PREPARES.test(surface)) return 'ask'
  const sentence = textOf(line.words.slice(0, at)).replace(/^.*[。．.！!？?…」』♪]/s, '')
  const feelsFirst = FEELS_FIRST.test(sentence)
  const told = feelsFirst ? 'why' : 'open'
  // 踏まないであげて
  const isDenied = DENIED.test(surface.replace(/.*ないで/, ''))
  const isSo = !isTagged(before, '動詞') || isDenied || surface.endsWith('く')
  if (
    isSo ||
    lemma === 'ある' ||
    behind.startsWith('さ') ||
    TOLD.test(sentence) ||
    isPassive(before)
  )
    return told
  // 電気がまたついてて, but 待ってて
  if (/.[てで]$/.test(surface) && !isWilled(before, entries)) return told
  const urges = URGES.test(sentence)
  const chinese = chineseAtEnd(line, at + 1)
  // 一番前にいたよ、花束持って
  if (TOLD_AHEAD.test(sentence) && /^.?[一-龥]着/.test(chinese)) return 'how'
  if (lemma === 'なる') return urges || BECOMES_FOR_ME.test(chinese) ? 'ask' : told
  if (ASKS_AT_END.test(chinese)) return 'ask'
  if (feelsFirst) return FAVOURS.test(lemma) ? 'ask' : told
  if (/(?:[ちじ]ゃ|[てで]しま)っ$/.test(surface)) return urges ? 'ask' : told
  if (urges || (/(?:(?<!そし)たら|てから)/.test(sentence) && isWilled(before, entries)))
    return 'ask'
  if (TELLS_AT_END.test(chinese) || STORY.test(sentence) || FEELINGS.test(surface)) return told
  // 風呂が熱そうだから、水を足して
  const begin = line.words.findLastIndex(
    ({ surface: ahead }, i) =>
      i < at && /^(?:[。、はと]|まで|から|ので|けど)$|(?:たら|なら)$/.test(ahead),
  )
  const hasSubject = line.words
    .slice(begin + 1, at)
    .some(
      (word, i, clause) =>
        word.surface === 'が' &&
        isTagged(word, '助詞-格助詞') &&
        !PERSON.test(clause[i - 1]?.surface ?? ''),
    )
  const wills = /[てで](?:あげ|やっ|み)$/.test(surface) || isWilled(before, entries)
  return (wills && !hasSubject) || (chinese && (wills || !hasSubject)) ? 'ask' : told
}

const isPredicate = ({ posDetail, surface }: Word, next: Word | undefined) =>
  // The うまく of うまく話す tells how.
  /^(?:動詞|形容詞(?!.*く$))/.test(`${posDetail}${surface}`)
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

/** Also the drawl of 怖くてさあ. */
const endsSentence = ({ pos, surface }: Word) =>
  pos === '記号' || pos === '助詞' || /^さ[あぁー]+$/.test(surface)

function linkAt(line: AnalyzedLine, at: number, entries: DictIndex): Found | null {
  const before = line.words[at - 1]
  const rest = groupWords(line.rest ?? [])
  const own = line.words.slice(at + 1)
  const others = [...own, ...rest]
  const end = others.findIndex(({ surface }) => /^[。．.！!？?…」』♪]/.test(surface))
  const behind = end < 0 ? others : others.slice(0, end)
  if (!before) return null
  const said = textOf(behind)
  // In captions the clause may go on in the next line, as its translation does.
  const goesOn = end < 0 && /[，、]$/.test(line.chinese ?? '')
  const isLast = own.every(endsSentence)
  if (isLast && rest.length > 0 && asksOutright(line, at, entries)) return surely('ask')
  if (behind.every(endsSentence) && !goesOn)
    return said.endsWith('、') ? null : surely(linkAtEnd(line, at, said, entries))
  const next = behind.find((word, i) => isPredicate(word, behind[i + 1]))
  const isDenied =
    next !== undefined &&
    (next.lemma === 'ない' || DENIED.test(next.surface)) &&
    !/ない(?:よう|で)/.test(said) &&
    !/しか|ずに/.test(said.slice(0, said.indexOf(next.surface) + next.surface.length + 1))
  const isFelt = FEELINGS.test(next?.surface ?? '')
  const chinese = line.chinese ?? ''
  // 静かにして赤ちゃん寝てるんだから and 電話して、すぐ行くから
  const isAsked =
    isWilled(before, entries) &&
    /から[。！]*$/.test(said) &&
    (/^、/.test(said) || ORDERS_FIRST.test(chinese)) &&
    (PREPARES.test(before.surface) ||
      [ORDERS_FIRST, TURNS_TO_ME, ASKS_IN_CHINESE, ASKS_AT_END].some(asks => asks.test(chinese)))
  const ahead = textOf(line.words.slice(0, at)).replace(/^.*[。！？!?…」』]/s, '')
  // まあ座って、お茶でも飲んで and 早く乗って、置いてくよ
  const isUrged =
    isWilled(before, entries) &&
    (/吧，/.test(chinese) || (URGES.test(ahead) && ASKS_IN_CHINESE.test(chinese)))
  const isCall = /^、/.test(said) && (CALLS.test(ahead) || isUrged) && !HAPPENED.test(said)
  // 取って取って！ and 掃いて掃いてって, but 歩いて歩いて、やっと着いた
  const twice = before.surface + line.words[at]!.surface
  const isRepeated =
    isTagged(before, '動詞') &&
    said.startsWith(twice) &&
    /^(?:って|[。！!、]|$)/.test(said.slice(twice.length)) &&
    !HAPPENED.test(said)
  // 早く戻ってきてね、始まるから
  const isTurnedToYou =
    /^[ねよ]+[えぇー]*、/.test(said) &&
    !HAPPENED.test(said) &&
    linkAtEnd({ ...line, chinese: '' }, at, said, entries) === 'ask'
  const asksFirst = ASKS_FIRST.test(said) && !DENIED.test(before.surface)
  if (asksFirst || isAsked || isCall || isRepeated || isTurnedToYou) return surely('ask')
  if ((SINCE.test(said) && !WAYS.has(before.lemma)) || DONE_WITH.test(before.surface))
    return surely('first')
  if (isTagged(before, '形容詞')) {
    // 寒くて寒くて
    if (said.replace(/^、/, '').startsWith(`${before.surface}て`)) return surely('very')
    if ((before.lemma !== 'ない' && HAS_TOO.test(said)) || SAYS_BOTH.test(chinese))
      return surely('also')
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
  // 食べなくて, 会いたくて and 来るらしくて
  if (DENIED.test(before.surface) || before.surface.endsWith('く')) return surely('why')
  // 病気で行けない, but 十キロで、心配はない.
  const isUnable = isDenied && /[きえけげせてねべめれ](?:な|ませ)/.test(next.surface)
  if (!isTagged(before, '動詞'))
    return surely(isUnable || isFelt || FEELINGS.test(before.surface) ? 'why' : 'first')
  const clause = textOf(line.words.slice(Math.max(0, at - 3), at))
  // 手が震えて is why.
  const isWay =
    WAYS.has(before.lemma) &&
    !BEFALLS.test(before.surface) &&
    !/[てで](?:み|き|くれ|くださっ|もらっ|いただい|頂い)$/.test(before.surface) &&
    line.words[at - 2]?.surface !== 'が'
  // 褒められて伸びる
  const isRaised = isPassive(before) && /^(?:育|伸び|暮ら)/.test(next?.surface ?? '')
  // 隠れて暮らす, バスを乗り継いで通う
  const isLivedSo = /^(?:暮ら|過ご|通[っいうわ]|生き)/.test(said)
  // サインを間違えて出す
  const isMistaken = before.lemma === '間違える' && next !== undefined && isWilled(next, entries)
  if (isWay || isRaised || isLivedSo || isMistaken || WAYS_OF_THINGS.test(clause))
    // 遠回りして帰るのも悪くない
    return surely(isFelt && (behind[0] === next || !isTagged(behind[0], '動詞')) ? 'why' : 'how')
  if (MOVED_BY.test(clause) || ILL.test(clause)) return surely('why')
  const isOfThing = line.words[at - 2]?.surface === 'を' && !UNWILLED.has(before.lemma)
  const isWilledToo = isOfThing && !BEFALLS.test(before.surface)
  // いいから一回止まって、場所送って
  const last = behind.findLastIndex(each => !endsSentence(each)) + 1
  const asksAtEnd =
    own[last]?.surface === 'て' &&
    !BEFALLS.test(before.surface) &&
    linkAtEnd(line, at + 1 + last, textOf(behind.slice(last + 1)), entries) === 'ask'
  const isMoved = isLast && FEELINGS.test(before.surface)
  const isReason =
    ((isDenied && !/ず$/.test(next.surface)) || isFelt || isMoved) && !FIRST_OF_ALL.test(said)
  if (isLast && IS_SO.test(before.surface) && !isReason) return surely('on')
  // Who breaks a sentence there mostly goes on with what comes next.
  if (!isLast && (!(isWilledToo || isWilled(before, entries)) || /が出$/.test(clause)))
    return likely(
      (next && ASKED.test(next.surface)) ||
        asksAtEnd ||
        NEWS.test(clause) ||
        FIRST_OF_ALL.test(said)
        ? 'first'
        : 'why',
    )
  return likely(isReason ? 'why' : 'first')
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
  if (parts.length === 1 || !joins || !/^[てで]ー*$/.test(word.surface)) return uses
  const at = line.words.findIndex(({ start }) => start === word.start)
  const found = linkAt(line, at, entries)
  // 繰り返しで飽きた tells why; what else it may be depends on the noun.
  const isOfNoun = uses.startsWith('用')
  if (isOfNoun && (found?.link !== 'why' || line.words[at + 1]?.surface !== '、')) return uses
  const meant = found && [...told, ...parts].find(part => part.includes(LINKS[found.link]))
  if (!meant) return main
  // The 所以 of お湯を入れて待つだけなので is that of ので.
  const hasReason = line.words.some(
    ({ surface, posDetail }) =>
      (/^(?:ので|んで|から)$/.test(surface) && posDetail === '助詞-接続助詞') ||
      /^(?:なので|だから|ですから|それで|そのため|したがって)$/.test(surface),
  )
  return found.isSure || hasReason
    ? meant
    : [meant, ...parts.filter(part => part !== meant)].join('；')
}
