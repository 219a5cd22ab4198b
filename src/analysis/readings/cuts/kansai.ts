import { isTagged, type Lexicon, type Token } from '../../tokens'
import { isOver, type Miscut, ruleOf } from './miscut'
import {
  isClauseStart,
  isOneOf,
  isPlainEnd,
  type Recut,
  type RecutRule,
  spoken,
  wordOf,
} from './recut'

// How people speak in Kansai.

/** ええ天気やし、 gives a reason as well: nothing is "done" behind a finished sentence. */
function kansaiReason(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, lemma } = tokens[i]!
  const last = tokens[i - 1]
  if (tokens[i + 1]?.lemma === 'ない') return null
  const isOne = surface === 'やし' && lemma === 'やす'
  const isMeant =
    isOne || (surface === 'し' && lemma === 'する' && (isPlainEnd(last) || last?.surface === 'や'))
  if (!isMeant) return null
  const ya = isOne ? [wordOf(lexicon, 'や', '助動詞', '基本形')] : []
  return { count: 1, to: [...ya, wordOf(lexicon, 'し', '助詞-接続助詞')] }
}

/** 買うたん？ is 買ったの？ */
function pastN(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant = tokens[i]!.surface === 'たん' && tokens[i - 1]?.pos === '動詞'
  return isMeant
    ? {
        count: 1,
        to: [wordOf(lexicon, 'た', '助動詞', '基本形'), wordOf(lexicon, 'ん', '名詞-非自立')],
      }
    : null
}

/** 知らへんかった is 知らなかった, and 言うてへんかった 言っていなかった. */
function kansaiNot(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isBehindVerb = tokens[i - 1]?.pos === '動詞' || tokens[i - 1]?.surface === 'て'
  const not = wordOf(lexicon, tokens[i]!.surface, '助動詞', '基本形')
  const past = spoken(wordOf(lexicon, 'なかっ', '助動詞'), 'かっ')
  // 知らんかってん is 知らなかったんだ.
  const behind = tokens.slice(i + 1, i + 4).map(token => token.surface)
  if (isBehindVerb && behind.join(' ') === 'か って ん')
    return { count: 4, to: [not, past, wordOf(lexicon, 'てん', '助詞-終助詞')] }
  const isMeant = isBehindVerb && tokens[i + 1]?.surface === 'かっ' && tokens[i + 1]!.pos === '動詞'
  return isMeant ? { count: 2, to: [not, past] } : null
}

/** In Kansai 忘れてもうた is 忘れてしまった. */
function finishedInKansai(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface } = tokens[i]!
  const next = tokens[i + 1]
  if (!/^もう?$/.test(surface) || tokens[i - 1]?.surface !== 'て') return null
  const finish = spoken(wordOf(lexicon, 'しまっ', '動詞-非自立', '連用タ接続'), 'もう')
  if (surface === 'もう') return next?.lemma === 'た' ? { count: 1, to: [finish] } : null
  const past = wordOf(lexicon, 'た', '助動詞', '基本形')
  switch (next?.surface) {
    case 'うた':
      return { count: 2, to: [finish, past] }
    case 'うたわ':
      return { count: 2, to: [finish, past, wordOf(lexicon, 'わ', '助詞-終助詞')] }
    case 'うて':
      return { count: 2, to: [finish, wordOf(lexicon, 'て', '動詞-非自立', '連用形')] }
    default:
      return null
  }
}

/** はよ帰ろう is 早く帰ろう: は can't begin a clause. */
function hurry(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]?.surface
  // はよせな遅れる is 早くしないと.
  const isDoing = next === 'よせ' && /^[なん]$/.test(tokens[i + 2]?.surface ?? '')
  const isMeant =
    tokens[i]!.surface === 'は' &&
    (next === 'よ' || isDoing) &&
    (isClauseStart(tokens[i - 1]) || tokens[i - 1]?.pos === '副詞')
  if (!isMeant) return null
  const doing = isDoing ? [wordOf(lexicon, 'せ', '動詞-自立', '未然ヌ接続')] : []
  return { count: 2, to: [spoken(wordOf(lexicon, 'はやく', '形容詞-自立'), 'はよ'), ...doing] }
}

/** 勝手にしい and ええ加減にせえ are しろ, and no spreading. */
function order(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isTwo = tokens[i]!.surface === 'せ'
  if (isTwo && tokens[i + 1]?.surface !== 'え') return null
  const next = tokens[i + (isTwo ? 2 : 1)]
  if (tokens[i - 1]?.surface !== 'に' || !(isOver(next) || isOneOf('や よ', next))) return null
  const doing = wordOf(lexicon, 'しろ', '動詞-自立', '命令ｒｏ')
  return { count: isTwo ? 2 : 1, to: [spoken(doing, isTwo ? 'せえ' : 'しい')] }
}

/** せやな is そうだな, and no form of する. */
function seya(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface } = tokens[i]!
  const isMeant =
    /^[せそ]$/.test(surface) && tokens[i + 1]?.surface === 'や' && isClauseStart(tokens[i - 1])
  if (!isMeant) return null
  return { count: 2, to: [spoken(wordOf(lexicon, 'そう', '副詞-助詞類接続'), `${surface}や`)] }
}

/** ええ人やん is いい人, and no "er, er" or "yes". */
function goodInKansai(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isTwo = tokens[i]!.surface === 'え' && tokens[i + 1]?.surface === 'え'
  const next = tokens[i + (isTwo ? 2 : 1)]
  const isMeant = isTwo
    ? next
      ? ['名詞', '助詞', '助動詞'].includes(next.pos)
      : !isClauseStart(tokens[i - 1])
    : tokens[i]!.surface === 'ええ' && (isTagged(next, '助詞') || isTagged(next, '助動詞'))
  return isMeant ? { count: isTwo ? 2 : 1, to: [wordOf(lexicon, 'ええ', '形容詞-自立')] } : null
}

/** 寝れんかった is 寝られなかった. */
function couldNot(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, pos } = tokens[i]!
  const isMeant = pos === '動詞' && surface.endsWith('ん') && tokens[i + 2]?.surface === 'た'
  const past = spoken(wordOf(lexicon, 'なかっ', '助動詞'), 'かっ')
  return isMeant ? { count: 2, to: [tokens[i]!, past] } : null
}

const MISCUTS: readonly Miscut[] = [
  // 荷物抱えとったら is 抱えていたら; 書きとったら writes down.
  [
    'とっ',
    'とっ 動詞-非自立 連用タ接続',
    ({ first, last }) =>
      isTagged(first, '動詞-自立') && last?.pos === '動詞' && last.lemma === `${last.surface}る`,
  ],
  // 傘持ってかんでええの？
  ['て かん で', 'てか 動詞-非自立 未然形, ん 助動詞, で 助詞-接続助詞'],
  // カレー食べてしもた
  [
    'しも',
    'しも 動詞-非自立',
    ({ last, next }) => isOneOf('て で', last) && isOneOf('た てん たら', next),
  ],
  // 言うたかて, うちかて忙しい
  ['たか て', 'た 助動詞 基本形, かて 助詞', ({ last }) => last?.pos === '動詞'],
  ['うちかて', 'うち 名詞-一般, かて 助詞'],
  // 先月も言うてたやん
  ['て た やん', 'て 動詞-非自立 連用形, た 助動詞 基本形, やん 助動詞'],
  // なんでわかんねん
  ['わか ん ねん', 'わかん 動詞-自立 体言接続特殊, ねん 助詞-終助詞'],
  // なんで怒ってはるの？
  ['はるの', 'はる 動詞-非自立 基本形, の 助詞-終助詞', ({ last }) => isOneOf('て で', last)],
  // どこ見て歩いとんじゃ
  [
    'とん',
    'とん 動詞-非自立',
    ({ last, next }) => last?.conj === '連用タ接続' && isOneOf('じゃ ねん の', next),
  ],
  // 隣座っといたる, 教えたったら
  [
    'と いたる',
    'とい 動詞-非自立, たる 動詞-非自立 基本形',
    ({ last }) => last?.conj === '連用タ接続',
  ],
  [
    'たっ',
    'たっ 動詞-非自立 連用タ接続 たる',
    ({ last, next }) => last?.conj === '連用形' && last.pos === '動詞' && isOneOf('たら て', next),
  ],
  // 買うたはええけど
  ['はええ', 'は 助詞-係助詞, ええ 形容詞-自立', ({ last }) => last?.surface === 'た'],
  // ゆっくりしてき
  [
    'してき',
    'し 動詞-自立 連用形, てき 動詞-非自立',
    ({ last, next }) => isTagged(last, '副詞') && isOver(next),
  ],
  // 聞いてへん, 帰られへんで, 聞いてへんし
  [
    'へん',
    'へん 助動詞',
    ({ first, last }) => first.pos === '名詞' && (last?.pos === '動詞' || last?.surface === 'て'),
  ],
  [
    'へんし',
    'へん 助動詞, し 助詞-接続助詞',
    ({ last }) => last?.pos === '動詞' || last?.surface === 'て',
  ],
  // やめときって
  [
    'とき',
    'とき 動詞-非自立 連用形',
    ({ first, last }) =>
      first.pos === '名詞' && last?.pos === '動詞' && /^連用/.test(last.conj ?? ''),
  ],
  // これじゃ帰られへんで
  ['で', 'で 助詞-終助詞', ({ last, next }) => isOneOf('へん ねん や ええ', last) && isOver(next)],
  // お前んちの前
  ['ちの', 'ち 動詞-自立, の 助詞-連体化', ({ last }) => last?.surface === 'ん'],
  // 何やっとんねん
  [
    'やっと ん',
    'やっ 動詞-自立 連用タ接続, とん 動詞-非自立',
    ({ next }) => isOneOf('ねん の', next),
  ],
  // 昨日も飲んで帰ってきよってん
  ['きよ っ', 'き 動詞-非自立 連用形 くる, よっ 動詞-非自立', ({ last }) => isOneOf('て で', last)],
  // あんたんとこの息子さん
  ['と この', 'とこ 名詞, の 助詞-連体化', ({ last }) => last?.surface === 'ん'],
  // どこで買わはったん？
  [
    'はっ たん',
    'はっ 動詞-非自立 連用タ接続, た 助動詞 基本形, ん 名詞-非自立',
    ({ last }) => last?.pos === '動詞' || last?.surface === 'て',
  ],
  // 俺かて行きたい
  ['か て', 'かて 助詞', ({ last }) => last?.pos === '名詞' || last?.lemma === 'た'],
  [
    'と きって',
    'とき 動詞-非自立 連用形, って 助詞-格助詞',
    ({ last }) => last?.pos === '動詞' && last.conj === '連用形',
  ],
  // すぐどっか行ってまう
  ['て まう', 'て 助詞-接続助詞, まう 動詞-非自立'],
  // なんかあったん？
  ['あっ たん', 'あっ 動詞-自立 連用タ接続 ある, た 助動詞 基本形, ん 名詞-非自立'],
]

export const KANSAI: readonly RecutRule[] = [
  ['やし し', kansaiReason],
  ['へん ひん ん', kansaiNot],
  ['たん', pastN],
  [null, couldNot, 'かっ'],
  ['も もう', finishedInKansai],
  ['は', hurry],
  ['せ そ', seya],
  ['せ しい', order],
  ['え ええ', goodInKansai],
  ...MISCUTS.map(ruleOf),
]
