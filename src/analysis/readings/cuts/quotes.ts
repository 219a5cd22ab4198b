import { isKatakanaOnly, isTagged, toHiragana } from '../../tokens'
import {
  type FindRecut,
  isOneOf,
  isOver,
  isPlainEnd,
  isSaying,
  type Miscut,
  type Place,
  type Rule,
  wordOf,
} from './recut'

// What is quoted: the tokenizer takes って for the end of a verb.

const LOAN_WORD = { pos: '名詞', posDetail: '名詞-一般' }
/** Verbs that are written otherwise since long, 曲がって, or hardly used: 法って. */
const OLD_VERBS = '生 曲 法 料 変 隣 便 氷 代 点 集 象 縁 足 熱 中'.split(' ')
/** 歌って何？ asks about songs. */
const ASKED = ['何', '感じ', 'わけ', '意味']
/** Those come true. */
const WISHES = '夢 願い 想い 思い 念願 望み'
const SAYING = ['言う', 'いう', '思う', '聞く']
const LAST_ONES = '最終 最新 前 次 今 初 毎 各 神'.split(' ')

/**
 * この曲って, 変って言われた, 食事会って and 最終回って, but 友達に会って, and in old books 右に曲って and
 * すっかり変って.
 */
const quotedNoun: FindRecut = (tokens, i, lexicon) => {
  const { surface, pos } = tokens[i]!
  if (pos !== '動詞' || !/^[一-龥]っ$/.test(surface) || tokens[i + 1]?.surface !== 'て') return null
  // ひどい喋ってた is about talking.
  if (isTagged(tokens[i + 1], '動詞')) return null
  const noun = surface[0]!
  const last = tokens[i - 1]
  const next = tokens[i + 2]
  const isNoun =
    isTagged(last, '連体詞') ||
    (isTagged(last, '形容詞') && last?.conj === '基本形') ||
    (OLD_VERBS.includes(noun) &&
      !isTagged(next, '動詞-非自立') &&
      (!last ||
        ['名詞', '接頭詞', '記号'].includes(last.pos) ||
        SAYING.includes(next?.lemma ?? ''))) ||
    (noun === '会' && (isTagged(last, '名詞-サ変接続') || last?.conj === '連用形')) ||
    (noun === '回' && LAST_ONES.includes(last?.surface ?? '')) ||
    (!last && ASKED.includes(next?.surface ?? ''))
  if (!isNoun) return null
  const isSuffix = last?.pos === '名詞' || last?.pos === '動詞'
  const word =
    (isSuffix && wordOf(lexicon, noun, '名詞-接尾')) ||
    wordOf(lexicon, noun, '名詞-一般') ||
    wordOf(lexicon, noun, '名詞')
  return { count: 2, to: [word, wordOf(lexicon, 'って', '助詞-格助詞')] }
}

/** ニュースって is ニュース and って; the dictionary has a verb スる, to steal. */
const quotedLoanWord: FindRecut = (tokens, i, lexicon) => {
  if (tokens[i + 1]?.surface !== 'スっ') return null
  const [noun, , te] = tokens.slice(i, i + 3)
  if (!isKatakanaOnly(noun!.surface) || te?.surface !== 'て') return null
  const surface = `${noun!.surface}ス`
  const unknown = { surface, reading: toHiragana(surface), lemma: surface, ...LOAN_WORD }
  return {
    count: 3,
    to: [wordOf(lexicon, surface, '名詞') ?? unknown, wordOf(lexicon, 'って', '助詞-格助詞')],
  }
}

const CALLS = /^(?:はい|うん|いや|え|えー|ええ|うわ|あー|ああ|わー|わあ|おー)っ$/

/** はいって言われた and ごめんねって: no verbs, but お風呂にはいって and 生地をねって are. */
const quotedCall: FindRecut = (tokens, i, lexicon) => {
  const { surface } = tokens[i]!
  const last = tokens[i - 1]
  if (isTagged(tokens[i + 2], '動詞-非自立')) return null
  const isEnding = isOneOf('ねっ よっ', tokens[i]) && last && !isTagged(last, '助詞-格助詞')
  const isCall = CALLS.test(surface) && (!last || /^(?:記号|感動詞|フィラー|副詞)$/.test(last.pos))
  if (!isEnding && !isCall) return null
  const call = surface.slice(0, -1)
  const word = isEnding
    ? wordOf(lexicon, call, '助詞-終助詞')
    : (wordOf(lexicon, call, '感動詞') ?? wordOf(lexicon, call, 'フィラー'))
  return { count: 2, to: [word, wordOf(lexicon, 'って', '助詞-格助詞')] }
}

/**
 * 飲むなって言う and いいかなって思う: nothing "becomes" or "comes true" behind a finished sentence.
 * In Kansai 飲みたなってきた is 飲みたくなってきた.
 */
const isQuotedNa = ({ last, next }: Place) =>
  (isPlainEnd(last) ||
    last?.surface === 'べき' ||
    // そう怒んなって
    /^(未然特殊|体言接続特殊)$/.test(last?.conj ?? '')) &&
  !isTagged(next, '動詞-非自立')

const MISCUTS: readonly Miscut[] = [
  ['なっ て', 'な 助詞-終助詞, って 助詞-格助詞', isQuotedNa],
  [
    'かなっ て',
    'か 助詞-副助詞, な 助詞-終助詞, って 助詞-格助詞',
    place =>
      isQuotedNa(place) ||
      // 怒ってんのかなって, 明日かなって
      ((place.last?.surface === 'の' ||
        (place.last?.pos === '名詞' && !isOneOf(WISHES, place.last))) &&
        !isTagged(place.next, '動詞-非自立')),
  ],
  // いいなって思う: no form of 言う.
  ['いい なっ て', 'いい 形容詞-自立 基本形, な 助詞-終助詞, って 助詞-格助詞'],
  // もう寝よって言った and 一緒に帰ろって: 寝よう and 帰ろう are quoted.
  [
    'っ て',
    'って 助詞-格助詞',
    ({ last, next }) =>
      last?.conj === '未然ウ接続' && (isOver(next) || next?.surface === '話' || isSaying(next)),
  ],
  // ありがとうねって言われた
  ['ありがと うねっ て', 'ありがとう 感動詞, ね 助詞-終助詞, って 助詞-格助詞'],
  ['いいよっ て', 'いい 形容詞-自立 基本形, よ 助詞-終助詞, って 助詞-格助詞'],
  // まずいことしたかなって
  ['たかなっ て', 'た 助動詞 基本形, か 助詞-副助詞, な 助詞-終助詞, って 助詞-格助詞'],
  ['くるっ ていう', 'くる 動詞-自立 基本形, っていう 助詞-格助詞-連語'],
  // ごめんねとか
  [
    'と か',
    'とか 助詞-並立助詞',
    ({ last }) => isTagged(last, '助詞-終助詞') && !isOneOf('か の', last),
  ],
  // 賛成ですって言ったら
  [
    'で すっ て',
    'です 助動詞 基本形, って 助詞-格助詞',
    ({ next }) => isSaying(next) || isOver(next),
  ],
  // 打ってよって思う, 待ってよって言った, やめなよって
  [
    'よって',
    'よ 助詞-終助詞, って 助詞-格助詞',
    ({ last, next }) => isOneOf('て で とけ な ろ', last) && (isOver(next) || isSaying(next)),
  ],
  [
    'よっ て',
    'よ 助詞-終助詞, って 助詞-格助詞',
    ({ last, next }) => isOneOf('て で', last) && (isOver(next) || isSaying(next)),
  ],
  // 顔出せばって言われた, もう捨てちゃえばって
  [
    'ばっ て',
    'ば 助詞-接続助詞, って 助詞-格助詞',
    ({ last }) => /[えけげせてねべめれ]$/.test(last?.surface ?? ''),
  ],
  ['ちゃ えばっ て', 'ちゃえ 動詞-非自立 仮定形, ば 助詞-接続助詞, って 助詞-格助詞'],
  // 捨てるんだよなって考えた
  [
    'よ なっ て',
    'よ 助詞-終助詞, な 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => isPlainEnd(last),
  ],
  // 二十人入れるとこってなると
  ['と こっ て', 'とこ 名詞, って 助詞-格助詞', ({ last }) => isPlainEnd(last)],
  // コンビ組もうかって, 手紙書くねって
  ['組 も うかっ て', '組も 動詞-自立 未然ウ接続, う 助動詞, か 助詞-副助詞, って 助詞-格助詞'],
  ['書 くねっ て', '書く 動詞-自立 基本形, ね 助詞-終助詞, って 助詞-格助詞'],
  // 参加してねってメールした
  [
    'ねっ て',
    'ね 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => isOneOf('て で', last) || isPlainEnd(last),
  ],
  // ワンサイズ下って, 二階の上って何？; but 坂下って
  ...['上', '下'].map(
    (side): Miscut => [
      `${side}っ て`,
      `${side} 名詞, って 助詞-格助詞`,
      ({ last, next }) =>
        isOneOf('の サイズ ランク 歳 つ 一つ 二つ 個', last) &&
        !/^(?:行く|いく|来る|くる)$/.test(next?.lemma ?? ''),
    ],
  ),
  [
    '坂下 って',
    '坂 名詞-一般, 下っ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ next }) => !isSaying(next),
  ],
  [
    '周回 って',
    '周 名詞-接尾-助数詞, 回っ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => isTagged(last, '名詞-数') && !isSaying(next),
  ],
  // とりあえずやっとけって
  ['やっと けっ て', 'やっ 動詞-自立 連用タ接続, とけ 動詞-非自立, って 助詞-格助詞'],
  // びびらせんなって
  [
    'ん なっ て',
    'ん 助動詞, な 助詞-終助詞, って 助詞-格助詞',
    ({ last, next }) => last?.pos === '動詞' && (isOver(next) || isSaying(next)),
  ],
  // 明日だってこと
  [
    'だって こと',
    'だ 助動詞 基本形, って 助詞-格助詞, こと 名詞-非自立',
    ({ last }) => isTagged(last, '名詞'),
  ],
  // 捏造だって判明した
  [
    'だって',
    'だ 助動詞 基本形, って 助詞-格助詞',
    ({ last, next }) =>
      last?.pos === '名詞' &&
      isOneOf(
        '判明 発覚 噂 意見 声 指摘 発表 報道 証明 確信 断定 主張 隠し 黙っ 偽っ 打ち明け 明かさ 勘違い 誤解',
        next,
      ),
  ],
  // 倒すのは俺だってだけだ
  ['だって だけ', 'だ 助動詞 基本形, って 助詞-格助詞, だけ 助詞-副助詞'],
  // 南極にいたって言ってる
  [
    'いたっ て',
    'い 動詞-自立 連用形 いる, た 助動詞 基本形, って 助詞-格助詞',
    ({ last, next }) =>
      (isOver(last) || isOneOf('に ずっと', last)) && !isTagged(next, '動詞-非自立'),
  ],
  // 電池が切れたってだけ
  ...['たっ て', 'たって'].map(
    (said): Miscut => [
      said,
      'た 助動詞 基本形, って 助詞-格助詞',
      ({ last, next }) => last?.pos === '動詞' && next?.surface === 'だけ',
    ],
  ),
  // 試験に通ったって。, 迷ったって認めたら？
  [
    'たって',
    'た 助動詞 基本形, って 助詞-格助詞',
    ({ last, next }) =>
      last?.conj === '連用タ接続' && (isOver(next) || isSaying(next) || next?.lemma === '認める'),
  ],
  // 踏めば度胸がつくって。
  [
    'つくっ て',
    'つく 動詞-自立 基本形, って 助詞-格助詞',
    ({ last, next }) => last?.surface === 'が' && isOver(next),
  ],
  // ノート写させてって、
  [
    'て っ て',
    'て 助詞-接続助詞, って 助詞-格助詞',
    ({ last }) => isTagged(last, '動詞-接尾') && /^さ?せ$/.test(last!.surface),
  ],
  // 押されているだと？, 断っただと！
  [
    'だ と',
    'だと 助詞',
    ({ last, next }) => isPlainEnd(last) && isOver(next) && next?.surface !== '、',
  ],
  // いいっていいって
  [
    'いいっ て いい って',
    'いい 形容詞-自立 基本形, って 助詞-格助詞, いい 形容詞-自立 基本形, って 助詞-格助詞',
  ],
  // 日当たりいいって言ってたくせに
  [
    'いいっ て',
    'いい 形容詞-自立 基本形, って 助詞-格助詞',
    ({ next }) => isSaying(next) || isOver(next),
  ],
  // 何が嫌って匂いだよね
  ['何 が 嫌っ て', '何 名詞-代名詞, が 助詞-格助詞, 嫌 名詞-形容動詞語幹, って 助詞-格助詞'],
  // フラグ立てんなって
  ['立て ん なっ て', '立てん 動詞-自立 体言接続特殊, な 助詞-終助詞, って 助詞-格助詞'],
  // 昼休みしか時間なくてって
  ['て っ て', 'て 助詞-接続助詞, って 助詞-格助詞', ({ last }) => last?.conj === '連用テ接続'],
  // 増やせって迫られてる
  ['増 やせ っ て', '増やせ 動詞-自立 命令ｅ, って 助詞-格助詞'],
  // あいつもくるって言ってた
  ['くるっ て', 'くる 動詞-自立 基本形, って 助詞-格助詞', ({ next }) => isSaying(next)],
]

export const QUOTES: readonly Rule[] = [
  [null, quotedCall, 'て'],
  [null, quotedNoun, 'て'],
  [null, quotedLoanWord, 'スっ'],
  ...MISCUTS,
]
