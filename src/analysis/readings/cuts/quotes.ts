import { isKatakanaOnly, isTagged, type Lexicon, type Token, toHiragana } from '../../tokens'
import { isPlainEnd, type Recut, type RecutRule, wordOf } from './recut'

// What is quoted: the tokenizer takes って for the end of a verb.

const LOAN_WORD = { pos: '名詞', posDetail: '名詞-一般' }
/** Verbs that are written otherwise since long, 曲がって, or hardly used: 法って. */
const OLD_VERBS = '曲 法 料 変 隣 便 氷 代 点 集 象 縁 足 熱 中'.split(' ')
/** 歌って何？ asks about songs. */
const ASKED = ['何', '感じ', 'わけ', '意味']
/** Those come true. */
const WISHES = '夢 願い 想い 思い 念願 望み'.split(' ')
const SAYING = ['言う', 'いう', '思う', '聞く']
const LAST_ONES = '最終 最新 前 次 今 初 毎 各 神'.split(' ')

/**
 * 飲むなって言う and いいかなって思う: nothing "becomes" or "comes true" behind a finished sentence.
 * In Kansai 飲みたなってきた is 飲みたくなってきた.
 */
function quotedNa(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface } = tokens[i]!
  const last = tokens[i - 1]
  const isQuoted =
    /^か?なっ$/.test(surface) &&
    tokens[i + 1]?.surface === 'て' &&
    (isPlainEnd(last) ||
      last?.surface === 'べき' ||
      // 明日かなって
      (surface === 'かなっ' && last?.pos === '名詞' && !WISHES.includes(last.surface)) ||
      // そう怒んなって
      /^(未然特殊|体言接続特殊)$/.test(last?.conj ?? '')) &&
    !isTagged(tokens[i + 2], '動詞-非自立')
  if (!isQuoted) return null
  const ka = surface.startsWith('か') ? [wordOf(lexicon, 'か', '助詞-副助詞')] : []
  return {
    count: 2,
    to: [...ka, wordOf(lexicon, 'な', '助詞-終助詞'), wordOf(lexicon, 'って', '助詞-格助詞')],
  }
}

/** いいなって思う: no form of 言う. */
function goodNa(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const [good, na, te] = tokens.slice(i, i + 3)
  return good?.surface === 'いい' && na?.surface === 'なっ' && te?.surface === 'て'
    ? {
        count: 3,
        to: [
          wordOf(lexicon, 'いい', '形容詞-自立', '基本形'),
          wordOf(lexicon, 'な', '助詞-終助詞'),
          wordOf(lexicon, 'って', '助詞-格助詞'),
        ],
      }
    : null
}

/**
 * この曲って, 変って言われた, 食事会って and 最終回って, but 友達に会って, and in old books 右に曲って and
 * すっかり変って.
 */
function quotedNoun(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, pos } = tokens[i]!
  if (pos !== '動詞' || !/^[一-龥]っ$/.test(surface) || tokens[i + 1]?.surface !== 'て') return null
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
function quotedLoanWord(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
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

export const QUOTES: readonly RecutRule[] = [
  ['なっ かなっ', quotedNa],
  ['いい', goodNa],
  [null, quotedNoun, 'て'],
  [null, quotedLoanWord, 'スっ'],
]
