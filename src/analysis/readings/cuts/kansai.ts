import { isTagged, type Lexicon, type Token } from '../../tokens'
import { isClauseStart, isPlainEnd, type Recut, type RecutRule, spoken, wordOf } from './recut'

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
  const isMeant =
    (tokens[i - 1]?.pos === '動詞' || tokens[i - 1]?.surface === 'て') &&
    tokens[i + 1]?.surface === 'かっ' &&
    tokens[i + 1]!.pos === '動詞'
  return isMeant
    ? {
        count: 2,
        to: [
          wordOf(lexicon, tokens[i]!.surface, '助動詞', '基本形'),
          spoken(wordOf(lexicon, 'なかっ', '助動詞'), 'かっ'),
        ],
      }
    : null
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
  const isDoing = next === 'よせ' && tokens[i + 2]?.surface === 'な'
  const isMeant =
    tokens[i]!.surface === 'は' && (next === 'よ' || isDoing) && isClauseStart(tokens[i - 1])
  if (!isMeant) return null
  const doing = isDoing ? [wordOf(lexicon, 'せ', '動詞-自立', '未然ヌ接続')] : []
  return { count: 2, to: [spoken(wordOf(lexicon, 'はやく', '形容詞-自立'), 'はよ'), ...doing] }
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

export const KANSAI: readonly RecutRule[] = [
  ['やし し', kansaiReason],
  ['へん ひん ん', kansaiNot],
  ['たん', pastN],
  ['も もう', finishedInKansai],
  ['は', hurry],
  ['せ そ', seya],
  ['え ええ', goodInKansai],
]
