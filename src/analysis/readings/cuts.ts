import { isKatakanaOnly, isTagged, type Lexicon, type Token, toHiragana } from '../tokens'
import { JOINTS } from './joints'
import { LONE_NOUN_RULES } from './lone-nouns'
import { MISCUT_RULES } from './miscuts'
import { createFinder, isPlainEnd, type Recut, spoken, wordOf } from './recut'

// IPADIC was made from newspapers. Where people speak, the tokenizer often cuts at the wrong joint.

/** 熱っ！ is an adjective cut short, which the dictionary takes for a verb. */
export function shortAdjectives(tokens: Token[], lexicon: Lexicon): Token[] {
  const output: Token[] = []
  let isChanged = false
  tokens.forEach((token, i) => {
    output.push(token)
    const next = tokens[i + 1]
    const isCutShort =
      token.surface === 'っ' ||
      (token.pos === '動詞' && token.conj === '連用タ接続' && token.surface.endsWith('っ'))
    if (!isCutShort || (next && next.pos !== '記号')) return
    for (let count = 1; count <= Math.min(3, output.length); count++) {
      const parts = output.slice(-count)
      if (parts[0]!.pos === '記号') return
      const stem = parts
        .map(part => part.surface)
        .join('')
        .slice(0, -1)
      const adjective = wordOf(lexicon, stem, '形容詞-自立', 'ガル接続')
      const ending = adjective && wordOf(lexicon, 'っ', '動詞-非自立', '連用タ接続')
      if (!ending) continue
      output.splice(-count, count, adjective, ending)
      isChanged = true
      return
    }
  })
  return isChanged ? output : tokens
}

const LOAN_WORD = { pos: '名詞', posDetail: '名詞-一般' }

/**
 * 飲むなって言う and いいかなって思う: nothing "becomes" or "comes true" behind a finished sentence.
 * In Kansai 飲みたなってきた is 飲みたくなってきた.
 */
function quotedNa(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface } = tokens[i]!
  const isQuoted =
    /^か?なっ$/.test(surface) &&
    tokens[i + 1]?.surface === 'て' &&
    (isPlainEnd(tokens[i - 1]) || tokens[i - 1]?.surface === 'べき') &&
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

/** Verbs that are written otherwise since long, 曲がって, or hardly used: 法って. */
const OLD_VERBS = '曲 法 料 変 隣 便 氷 代 点 集 象 縁'.split(' ')
const SAYING = ['言う', 'いう', '思う', '聞く']
const LAST_ONES = '最終 最新 前 次 今 初 毎 各 神'.split(' ')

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
    (noun === '回' && LAST_ONES.includes(last?.surface ?? ''))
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

/** 泣いちゃいました is 泣いてしまいました, and 散っちゃいそう as well. */
function finished(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const [cha, i_, masu] = tokens.slice(i, i + 3)
  return /^[ちじ]ゃ$/.test(cha!.surface) &&
    i_?.surface === 'い' &&
    /^(ます|そう|たい|な)$/.test(masu?.lemma ?? '')
    ? { count: 2, to: [wordOf(lexicon, `${cha!.surface}い`, '動詞-非自立', '連用形')] }
    : null
}

const BROTHS = 'お 昆布 鰹 かつお 煮干し いりこ あご 白 和風 合わせ 一番 二番 鶏'.split(' ')

/** 人手不足だし。 gives a reason, and no broth. */
function reason(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const last = tokens[i - 1]
  const next = tokens[i + 1]
  const isReason =
    tokens[i]!.surface === 'だし' &&
    last?.pos === '名詞' &&
    !BROTHS.includes(last.surface) &&
    (!next || next.pos === '記号' || isTagged(next, '助詞-終助詞'))
  return isReason
    ? {
        count: 1,
        to: [wordOf(lexicon, 'だ', '助動詞', '基本形'), wordOf(lexicon, 'し', '助詞-接続助詞')],
      }
    : null
}

/** ええ天気やし、 gives a reason as well: nothing is "done" behind a finished sentence. */
function kansaiReason(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, lemma } = tokens[i]!
  const last = tokens[i - 1]
  const isOne = surface === 'やし' && lemma === 'やす'
  const isMeant =
    isOne || (surface === 'し' && lemma === 'する' && (isPlainEnd(last) || last?.surface === 'や'))
  if (!isMeant) return null
  const ya = isOne ? [wordOf(lexicon, 'や', '助動詞', '基本形')] : []
  return { count: 1, to: [...ya, wordOf(lexicon, 'し', '助詞-接続助詞')] }
}

/** 見えるんだって, 食べてるん？: this ん is の, and no "not", which can't follow a finished sentence. */
function explainingN(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i]!.surface === 'ん' && isTagged(tokens[i], '助動詞') && isPlainEnd(tokens[i - 1])
  return isMeant ? { count: 1, to: [wordOf(lexicon, 'ん', '名詞-非自立')] } : null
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

/** 信じらんない is 信じられない. */
function cannot(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const [last, next] = [tokens[i - 1], tokens[i + 1]]
  const isMeant =
    tokens[i]!.surface === 'らん' &&
    last?.pos === '動詞' &&
    last.conj === '連用形' &&
    next?.lemma === 'ない'
  if (!isMeant) return null
  return {
    count: 2,
    to: [
      spoken(wordOf(lexicon, 'られ', '動詞-接尾', '未然形'), 'らん'),
      wordOf(lexicon, next.surface, '助動詞'),
    ],
  }
}

/** ゴミ出しといて is ゴミを出しておいて, and no putting out of rubbish. */
function doneInAdvance(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]
  const behind = tokens.slice(i + 1, i + 4).map(token => token.surface)
  const isMeant =
    tokens[i]!.pos === '名詞' &&
    ((isTagged(next, '動詞-非自立') && /^と[くい]/.test(next!.lemma)) ||
      /^とい[てた]/.test(behind.join('')))
  return isMeant
    ? { count: 1, to: [wordOf(lexicon, tokens[i]!.surface, '動詞-自立', '連用形')] }
    : null
}

/** 知らへんかった is 知らなかった. */
function kansaiNot(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i - 1]?.pos === '動詞' &&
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

/** 宿題やんなきゃ is やらなきゃ, and not Kansai's やん. */
function mustDo(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i]!.surface === 'やん' &&
    isTagged(tokens[i], '助動詞') &&
    tokens[i - 1]?.pos === '名詞' &&
    tokens[i + 1]?.lemma === 'ない'
  return isMeant ? { count: 1, to: [wordOf(lexicon, 'やん', '動詞-自立', '未然特殊')] } : null
}

/** いびきをかいてた: a て behind かい shows 書く or かく, since 買う has かって. */
function softened(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, lemma, pos, conj } = tokens[i]!
  const next = tokens[i + 1]
  const isMeant =
    pos === '動詞' &&
    conj === '連用形' &&
    surface.endsWith('い') &&
    lemma.endsWith('う') &&
    next !== undefined &&
    /^[てと]/.test(next.surface) &&
    isTagged(next, '動詞-非自立')
  return isMeant ? { count: 1, to: [wordOf(lexicon, surface, '動詞-自立', '連用タ接続')] } : null
}

/** いってきます and いってらっしゃい are said by those who go, and to them. */
function leaving(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i]!.surface === 'いっ' &&
    tokens[i]!.lemma === 'いう' &&
    tokens[i + 1]?.surface === 'て' &&
    ['くる', '来る', 'らっしゃる', 'いらっしゃる'].includes(tokens[i + 2]?.lemma ?? '')
  const go = isMeant && wordOf(lexicon, 'いく', '動詞-自立', '基本形')
  return go ? { count: 1, to: [{ ...tokens[i]!, lemma: go.lemma }] } : null
}

/** やめとこ is やめておこう, and no place. */
function inAdvance(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const last = tokens[i - 1]
  const isMeant =
    tokens[i]!.surface === 'とこ' &&
    tokens[i]!.pos === '名詞' &&
    last?.pos === '動詞' &&
    last.conj === '連用形'
  return isMeant ? { count: 1, to: [wordOf(lexicon, 'とこ', '動詞-非自立', '未然ウ接続')] } : null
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

/** 楽になるし。 gives a reason; the dictionary has an old adjective なるい. */
function becomes(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  return tokens[i]!.surface === 'なるし'
    ? {
        count: 1,
        to: [
          wordOf(lexicon, 'なる', '動詞-自立', '基本形'),
          wordOf(lexicon, 'し', '助詞-接続助詞'),
        ],
      }
    : null
}

/** 電気つけっぱなし and お付けします: one leaves or puts something on, and no bill. */
function doneSo(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]
  const isMeant =
    isTagged(tokens[i], '名詞-一般') &&
    (next?.surface === 'っぱなし' ||
      (tokens[i - 1]?.surface === 'お' && ['する', 'いたす'].includes(next?.lemma ?? '')))
  return isMeant
    ? { count: 1, to: [wordOf(lexicon, tokens[i]!.surface, '動詞-自立', '連用形')] }
    : null
}

/** 十分の電車, but 三分の一. */
function minutesOf(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  return tokens[i]!.surface === '分の' && !isTagged(tokens[i + 1], '名詞-数')
    ? {
        count: 1,
        to: [wordOf(lexicon, '分', '名詞-接尾-助数詞'), wordOf(lexicon, 'の', '助詞-連体化')],
      }
    : null
}

/** 今一番人気 is no "1 号". */
function mostOfAll(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i]!.surface === '一' &&
    tokens[i + 1]?.surface === '番' &&
    !isTagged(tokens[i - 1], '名詞-数') &&
    !isTagged(tokens[i - 1], '接頭詞') &&
    !isTagged(tokens[i + 2], '名詞-接尾')
  return isMeant ? { count: 2, to: [wordOf(lexicon, '一番', '名詞-副詞可能')] } : null
}

const isClauseStart = (last: Token | undefined) => !last || last.pos === '記号'

/** 「なんで空は青いの？」 asks why, and not by what. */
function why(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const isMeant =
    tokens[i]!.surface === 'なん' && tokens[i + 1]?.surface === 'で' && isClauseStart(tokens[i - 1])
  return isMeant ? { count: 2, to: [wordOf(lexicon, 'なんで', '副詞')] } : null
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

/** 眠くてしょうがない。 and 大人気ない: adjectives that the dictionary has as a whole. */
function lacking(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]
  if (tokens[i]!.pos !== '名詞' || next?.lemma !== 'ない') return null
  const whole = wordOf(lexicon, tokens[i]!.surface + next.surface, '形容詞-自立', next.conj)
  return whole && { count: 2, to: [whole] }
}

/** 寝てたらしい is 寝ていたらしい. */
function reported(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]
  if (tokens[i]!.surface !== 'て' || !next || !/^たらし./.test(next.surface)) return null
  return {
    count: 2,
    to: [
      wordOf(lexicon, 'て', '動詞-非自立', '連用形'),
      wordOf(lexicon, 'た', '助動詞', '基本形'),
      wordOf(lexicon, next.surface.slice(1), '助動詞'),
    ],
  }
}

/** 高すぎ！ and 上がりすぎ are 高すぎる and 上がりすぎる cut short; 昼すぎ is a time. */
function tooMuch(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const next = tokens[i + 1]
  return next?.surface === 'すぎ' &&
    isTagged(next, '名詞-接尾') &&
    /^(名詞|形容詞)$/.test(tokens[i]!.pos)
    ? {
        count: 2,
        to: [
          wordOf(lexicon, tokens[i]!.surface, '形容詞-自立', 'ガル接続') ??
            wordOf(lexicon, tokens[i]!.surface, '動詞-自立', '連用形'),
          wordOf(lexicon, 'すぎ', '動詞-非自立', '連用形'),
        ],
      }
    : null
}

/** 外に出ろ, うち、知らない and 臭いがひどい, which are taken for another kind of word. */
function otherKind(tokens: readonly Token[], i: number, lexicon: Lexicon): Recut | null {
  const { surface, pos } = tokens[i]!
  if (surface === '出ろ' && pos === '名詞')
    return { count: 1, to: [wordOf(lexicon, '出ろ', '動詞')] }
  if (surface === 'うち' && pos === '動詞' && tokens[i + 1]?.pos === '記号')
    return { count: 1, to: [wordOf(lexicon, 'うち', '名詞-一般')] }
  const isSmell =
    surface === '臭い' && pos === '形容詞' && /^[がはもを]$/.test(tokens[i + 1]?.surface ?? '')
  return isSmell ? { count: 1, to: [wordOf(lexicon, '臭い', '名詞-一般')] } : null
}

const findRecut = createFinder([
  ['出ろ うち 臭い', otherKind],
  [null, tooMuch],
  ['なっ かなっ', quotedNa],
  ['いい', goodNa],
  [null, quotedNoun],
  [null, quotedLoanWord],
  ['ちゃ じゃ', finished],
  ['だし', reason],
  ['やし し', kansaiReason],
  ['出し 貸し 話し 残し 干し 戻し 返し 直し 通し 回し 押し', doneInAdvance],
  ['へん ひん ん', kansaiNot],
  ['ん', explainingN],
  ['たん', pastN],
  ['らん', cannot],
  ['やん', mustDo],
  [null, softened],
  ['いっ', leaving],
  ['とこ', inAdvance],
  ['も もう', finishedInKansai],
  ['なるし', becomes],
  [null, doneSo],
  ['分の', minutesOf],
  ['一', mostOfAll],
  ['なん', why],
  ['は', hurry],
  ['せ そ', seya],
  ['え ええ', goodInKansai],
  [null, lacking],
  ['て', reported],
  ...MISCUT_RULES,
  ...LONE_NOUN_RULES,
  ...JOINTS,
])

export function spokenCuts(tokens: Token[], lexicon: Lexicon): Token[] {
  let output: Token[] | null = null
  for (let i = 0; i < tokens.length; ) {
    const recut = findRecut(tokens, i, lexicon)
    const words = recut?.to.filter(word => word !== null)
    if (recut && words?.length === recut.to.length) {
      output ??= tokens.slice(0, i)
      output.push(...words)
      i += recut.count
    } else {
      output?.push(tokens[i]!)
      i++
    }
  }
  return output ?? tokens
}

const MAX_PARTS = 4

const isNounPart = (token: Token | undefined, isFirst: boolean) =>
  token !== undefined &&
  (token.pos === '名詞' || (isFirst && token.pos === '接頭詞')) &&
  !['名詞-数', '名詞-代名詞'].some(tag => isTagged(token, tag)) &&
  !(isFirst && (isTagged(token, '名詞-接尾') || isTagged(token, '名詞-非自立')))

const COMPOUNDS = ['名詞-一般', '名詞-サ変接続', '名詞-形容動詞語幹']

function compoundAt(tokens: readonly Token[], start: number, lexicon: Lexicon) {
  let count = 0
  while (count < MAX_PARTS && isNounPart(tokens[start + count], count === 0)) count++
  for (; count > 1; count--) {
    const parts = tokens.slice(start, start + count)
    const surface = parts.map(part => part.surface).join('')
    for (const posDetail of COMPOUNDS) {
      const word = wordOf(lexicon, surface, posDetail)
      if (word) return { word, count }
    }
  }
  return null
}

/** 映画|館 is 映画館, which the dictionary has as well, and ロー|ション no person's name. */
export function wholeWords(tokens: Token[], lexicon: Lexicon): Token[] {
  const output: Token[] = []
  for (let i = 0; i < tokens.length; ) {
    const found = compoundAt(tokens, i, lexicon)
    output.push(found?.word ?? tokens[i]!)
    i += found?.count ?? 1
  }
  return output.length < tokens.length ? output : tokens
}
