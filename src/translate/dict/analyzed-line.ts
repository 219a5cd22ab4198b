import { missingMark } from '@/analysis/sentence-ends'
import { type Token, textOf } from '@/analysis/tokens'
import { groupWords, type Word } from '@/analysis/words'

export type AnalyzedLine = {
  tokens: readonly Token[]
  words: readonly Word[]
  /** The tokens of the lines before it. */
  earlier?: readonly Token[]
  /** What its first sentence says in the line before. */
  begun?: string
  /** How its last sentence goes on in the line after. */
  rest?: readonly Token[]
  /** What the whole line is in Chinese, where that is known. */
  chinese?: string
  /** And the line after it. */
  nextChinese?: string
}

/** What may follow て and で in another line: 日本語を聞いて|いきましょう, だけで|済んだ. */
const HELPERS =
  /^(?:い(?:る|ない|ます|まし|た(?!だき)|き|く|け|いです|いですか|いって)|お(?:い[てた]|き|く(?!れ)|り)|しま[いうっ]|く[るれだ]|き[たてま]|み[たてまよる]|もら|いただ|ほし|欲し|は(?![いあ])|も(?![うしっ])|から|す[むん]|済)/
/** What may follow って: って|言われて. */
const SAYING =
  /^(?:言|い[いうっわ]|思|聞|書|な(?:る|り|っ)|お願|頼|答|返|怒|叫|伝|呼|こと|感じ|話|やつ|の)/
const STARTS_ANEW = /^(?:感動詞|フィラー|接続詞|記号)/
/** ま、いいか, なんか変だ and もう帰る begin a sentence. */
const OPENER =
  /^(?:ま[あぁ]|ええ(?=[一-龥ァ-ヶ])|なんか|もう(?!ら)|(?:あと|そう)(?![いっ])|という(?:わけ|こと)で|っていうか|って(?:$|おい|え|いや|ちょ)|だったら|待[てっ]|ん[ーっ])/
/** Nothing begins with these: んですよ, って言われて, わけですね. */
const GOES_ON = /^(?:助詞|助動詞|名詞-(?:接尾|非自立)|動詞-(?:接尾|非自立))/
/** What the で of a place or a means stands behind: 店|で買った. */
const BEFORE_DE = /^(?:名詞|記号-括弧閉|助詞-副助詞)/
/** 食文化が|, 大きくて食べにくいと|, この|; か, よ and けど end something. */
const OPEN = /^(?:助詞-(?:格助詞|係助詞|連体化|並立助詞|副詞化|副助詞$)|連体詞|接頭詞)/

/** Whether a clause goes on in the next line, as where speech recognition breaks it. */
function runsOn(tokens: readonly Token[], next: readonly Token[]): boolean {
  const last = tokens.at(-1)
  const first = next[0]
  if (!last || !first || STARTS_ANEW.test(last.posDetail) || STARTS_ANEW.test(first.posDetail))
    return false
  if (OPENER.test(textOf(next))) return false
  // 店|で買った, but 帰った|で次の日
  if (first.surface === 'で' && !(BEFORE_DE.test(last.posDetail) && !last.surface.endsWith('から')))
    return false
  if (/^[てで]$/.test(last.surface)) return HELPERS.test(textOf(next))
  if (last.surface.endsWith('って')) return SAYING.test(textOf(next))
  if (GOES_ON.test(first.posDetail) || OPEN.test(last.posDetail)) return true
  // 防ぐのに|何回必要か
  if (/^(?:のに|と|ば)$/.test(last.surface)) return true
  return /^連用|^未然形|^仮定形/.test(last.conj ?? '') && /^(?:動詞|形容詞)/.test(first.posDetail)
}

const COMMA: Token = {
  surface: '、',
  reading: '、',
  lemma: '、',
  pos: '記号',
  posDetail: '記号-読点',
}
/** から also tells somebody what he can count on: 今度おごるから. */
const LINK = /^(?:て|で|けど|けれど|けども|けれども|が|し|んで|ので)$/
/** Somebody answers, or speaks of something else. */
const ANEW =
  /^(?:確かに|たしかに|なるほど|でしたら|(?:です|だ)よね|そう(?:です|だ|っす|な[んの]|か)|わか[っり]|分か[っり]|大丈夫|もちろん|了解|いや|いえ|ほんと|本当に？|マジ|まじ|嘘|うそ|それ(?:では|じゃ)|では|じゃ|でも|だから|だって|さて|ところで|(?:へ[えぇー]|[おえあ][、ぉぇぁー]))/
/** 何本いる, 熱は測りましたか and どうするの, but 何度も試した. */
const IS_ASKED =
  /^(?:何|なに|なんで|どこ|いつ|誰|だれ|どっち|どれ|いくら|どう)(?![^、]{0,3}[もかや])[^、]{0,6}$|(?:(?:です|ます|ません|[まで]した)か(?:ね|な[あぁー]?)?|[るたいんなす]の|[？?])$/
/** Speech recognition breaks no line so soon: 電気消して. */
const WHOLE_LINE = 7
const IS_POLITE = /(?:ます|です|ました|でした|ください)[よね]*$/

/** People who put marks into their lines put one at the end too, where a clause goes on. */
const hasMarks = (lines: readonly (readonly Token[])[]) =>
  lines.filter(tokens => tokens.some(({ surface }) => /^[、。？！?!]/.test(surface))).length > 1

/** Whether the next line has the clause that て or けど leads to: 重曹を入れて|お酢をかける. */
function leadsOn(tokens: readonly Token[], next: readonly Token[]): boolean {
  const last = tokens.at(-1)
  const first = next[0]
  if (!last || !first || !LINK.test(last.surface)) return false
  const told = textOf(firstSentence(next))
  return (
    (textOf(tokens).length > WHOLE_LINE || IS_POLITE.test(told)) &&
    /^助(?:詞-接続助詞|動詞)/.test(last.posDetail) &&
    !/^(?:感動詞|フィラー|記号)/.test(first.posDetail) &&
    !OPENER.test(textOf(next)) &&
    !ANEW.test(textOf(next)) &&
    !IS_ASKED.test(told)
  )
}

export const isSentenceEnd = ({ surface }: Pick<Token, 'surface'>): boolean =>
  /[。．.？?！!…」』♪]/.test(surface)

const isEnd = (tokens: readonly Token[], i: number) =>
  isSentenceEnd(tokens[i]!) || missingMark(tokens, i) === '。'

const lastSentence = (tokens: readonly Token[]) =>
  textOf(tokens.slice(tokens.findLastIndex((_, i) => isEnd(tokens, i)) + 1))

function firstSentence(tokens: readonly Token[]): readonly Token[] {
  const end = tokens.findIndex((_, i) => isEnd(tokens, i))
  return end < 0 ? tokens : tokens.slice(0, end + 1)
}

/** A line among its neighbours, all in tokens. */
export function lineAmong(
  tokens: readonly Token[],
  earlier: readonly (readonly Token[])[] = [],
  next: readonly Token[] = [],
): AnalyzedLine {
  const last = earlier.at(-1) ?? []
  const isMarked = tokens.at(-1)?.surface === '、'
  const runs = runsOn(tokens, next)
  const leads = !runs && !isMarked && !hasMarks([...earlier, tokens, next]) && leadsOn(tokens, next)
  const goesOn = next.length > 0 && (isMarked || runs || leads)
  return {
    tokens,
    words: groupWords(tokens),
    earlier: earlier.flat(),
    ...(runsOn(last, tokens) && { begun: lastSentence(last) }),
    ...(goesOn && { rest: [...(leads ? [COMMA] : []), ...firstSentence(next)] }),
  }
}
