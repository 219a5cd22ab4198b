import { missingMark } from '@/analysis/sentence-ends'
import { type Token, textOf } from '@/analysis/tokens'
import { groupWords, type Word } from '@/analysis/words'

export type AnalyzedLine = {
  tokens: readonly Token[]
  words: readonly Word[]
  /** The tokens of the lines before it. */
  earlier?: readonly Token[]
  /** What its first sentence says in the line before, and its last one in the line after. */
  begun?: string
  rest?: string
  /** What the whole line is in Chinese, where that is known. */
  chinese?: string
}

/** What may follow て and で in another line: 日本語を聞いて|いきましょう, だけで|済んだ. */
const HELPERS =
  /^(?:い(?:る|ない|ます|まし|た(?!だき)|き|く|け|いです|いですか|いって)|お(?:い[てた]|き|く(?!れ)|り)|しま[いうっ]|く[るれだ]|き[たてま]|み[たてまよる]|もら|いただ|ほし|欲し|は(?![いあ])|も(?![うしっ])|から|す[むん]|済)/
/** What may follow って: って|言われて. */
const SAYING =
  /^(?:言|い[いうっわ]|思|聞|書|な(?:る|り|っ)|お願|頼|答|返|怒|叫|伝|呼|こと|感じ|話|やつ|の)/
const STARTS_ANEW = /^(?:感動詞|フィラー|接続詞|記号)/
const OPENER =
  /^(?:ま[あぁ]|なんか|もう(?!ら)|(?:あと|そう)(?![いっ])|という(?:わけ|こと)で|っていうか|って(?:$|おい|え|いや|ちょ)|だったら|待[てっ]|ん[ーっ])/
/** Nothing begins with these: んですよ, って言われて, わけですね. */
const GOES_ON = /^(?:助詞|助動詞|名詞-(?:接尾|非自立)|動詞-(?:接尾|非自立))/
/** 食文化が|, 大きくて食べにくいと|, この|; か, よ and けど end something. */
const OPEN = /^(?:助詞-(?:格助詞|係助詞|連体化|並立助詞|副詞化|副助詞$)|連体詞|接頭詞)/

/** Whether a sentence of one line goes on in the next, as where speech recognition breaks it. */
function runsOn(tokens: readonly Token[], next: readonly Token[]): boolean {
  const last = tokens.at(-1)
  const first = next[0]
  if (!last || !first || STARTS_ANEW.test(last.posDetail) || STARTS_ANEW.test(first.posDetail))
    return false
  if (OPENER.test(textOf(next))) return false
  if (/^[てで]$/.test(last.surface)) return HELPERS.test(textOf(next))
  if (last.surface.endsWith('って')) return SAYING.test(textOf(next))
  if (GOES_ON.test(first.posDetail) || OPEN.test(last.posDetail)) return true
  // 防ぐのに|何回必要か
  if (/^(?:のに|と|ば)$/.test(last.surface)) return true
  return /^連用|^未然形|^仮定形/.test(last.conj ?? '') && /^(?:動詞|形容詞)/.test(first.posDetail)
}

const isEnd = (tokens: readonly Token[], i: number) =>
  /[。．.？?！!…」』♪]/.test(tokens[i]!.surface) || missingMark(tokens, i) === '。'

const lastSentence = (tokens: readonly Token[]) =>
  textOf(tokens.slice(tokens.findLastIndex((_, i) => isEnd(tokens, i)) + 1))

function firstSentence(tokens: readonly Token[]): string {
  const end = tokens.findIndex((_, i) => isEnd(tokens, i))
  return textOf(end < 0 ? tokens : tokens.slice(0, end + 1))
}

/** A line among its neighbours, all in tokens. */
export function lineAmong(
  tokens: readonly Token[],
  earlier: readonly (readonly Token[])[] = [],
  next: readonly Token[] = [],
): AnalyzedLine {
  const last = earlier.at(-1) ?? []
  return {
    tokens,
    words: groupWords(tokens),
    earlier: earlier.flat(),
    ...(runsOn(last, tokens) && { begun: lastSentence(last) }),
    ...(runsOn(tokens, next) && { rest: firstSentence(next) }),
  }
}
