import { isTagged, textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from '../analyzed-line'
import type { DictIndex } from '../entries'
import { FEELINGS, isPassive, isVolitional, NEGATIVE } from './predicates'

// At the end of a sentence, て makes a request, as in 取って, or leaves the rest open, as in 雨が降って.

/** Verbs that make て a request anywhere: 先に食べといて, 置いておいて. */
export const PREPARES = /(?:[とど]|[てで]お)い$/

/** Verb forms after which て only reports: 教えてくれて, 無理だと思って, 用事があって. */
const REPORTS =
  /(?:くれ|くださっ|下さっ|もらっ|いただい|頂い|まし|でし|らっしゃっ|すぎ|過ぎ|[とてを]思っ|なってき|かね|たがっ|違っ|(?:思い|言い)出し|熱を?出し|がし|がしてき|[ただ]りも?し|(?<![一-龥])あっ)$/
/** Openings of a story, in which て reports: 昨日ね、駅まで走って。 */
const STORY =
  /^(?:で、|それで|そしたら|結局|気づいたら|(?:昨日|きのう|一昨日|今週|先週|先月|去年|昔|今朝|この[前間]|さっき|最初)(?:の[朝昼夜晩])?(?:です)?[ねさはに]?、)|が(?:昨日|きのう|今朝|さっき)、/
/** Words that urge, so that て makes a request: もっと食べて, 早く起きて, いいから座って. */
export const URGES =
  /もっと|早く|さっさと|ちゃんと|しっかり|もう(?:少し|ちょっと)|いいから|どうぞ|頼むから|お願い|ないうちに|誰か(?!が)|ことにし$/
/** A condition before a request: 着いたら電話して, 食べてから行って. */
const ONCE_DONE = /(?:(?<!そし)たら|てから)/
/** A person who is asked to do something: 最初に来た人が開けて. */
const PERSON = /(?:人|方|誰か|君|お前|あなた|あんた)$/
/** A feeling that is followed by its reason: ごめん、待たせて and よかったね、会えて. */
const FEELS_FIRST =
  /^(?:(?:ごめん|すみません|すいません|すまない|申し訳|悪い(?!こと|人|やつ|夢)|悪かった|ありがと|感謝|よかった|良かった|うれし|嬉し|残念|びっくり|最悪)[^、]{0,8}|[^、]{0,6}いい(?:よ?な[あぁー]*|よね))、/
/** Favours that people ask for after an apology: ごめん、許して. */
const FAVOURS =
  /^(?:許す|待つ|貸す|教える|手伝う|見逃す|どく|やめる|信じる|助ける|代わる|見せる|取る|開ける|閉める|通す)$/
/** A complete sentence, after which て can say how it is done. */
const COMPLETE_BEFORE = /(?:た|ます)[よねのわ]*、[^、]*$/
/** What precedes the last clause: in 風呂が熱そうだから、水を足して it starts after から. */
const CLAUSE_START = /^(?:[。、はと]|まで|から|ので|けど)$|(?:たら|なら)$/

/** Chinese that makes a request: 请坐, 快去, 告诉我, 帮个忙, 试一下, 看看 and 把门关上, but not 很快 and 把门关上了. */
export const ASKS_AT_END =
  /(?<![邀申聘宴])请(?![求假客示])|吧$|(?<!很)快(?![要到乐来])|别(?![的人处])|不要|[系诉叫等给让陪借教带帮跟]我(?!很)|帮[个忙]|加油|保重|[信救放]我|原谅我|(?<!不)小心|注意|求你|免得|就[好行]$|^去(?![年了])|(?<!了)一下(?!子)|([问看等试听想量让找])一?\1|(?<![我就])把(?!.*了$)/
/** Chinese that reports something: 又睡了, 竟然来了 and 我很累. */
const REPORTS_AT_END =
  /^又|却|(?<![好行算够为除过]|把[^，]*)了(?![没解再就先来联打]|[^，]{1,3}就)|过头?$|呢$|居然|竟|来的$|^(?:[我他她它很真太]|好(?!好)|有点|因为|所以|结果|觉得)/
/** 保証人になって is 给我当担保人. */
const BECOMES_FOR_ME = /(?:[给跟]我|当|做)(?![^，]*了)/
/** Chinese that is surely a request: 手伝って|一人じゃ無理, but not 重曹を入れて|お酢をかける. */
const ASKS_OUTRIGHT =
  /(?<![邀申聘宴])请(?![求假客示])|吧$|^(?:快(?![要到乐来])|别(?![的人处]))|不要|[诉叫等给让陪借教带帮跟]我(?!很|.*[了过])|帮[个忙]|欢迎|加油|保重|求你|[信救放]我|原谅我|^你(?!.*了)|([问看等试听想猜])一?\1/

/** Returns the last clause that the translation has for the sentence that ends at `end`. */
function chineseAtEnd({ words, chinese = '' }: AnalyzedLine, end: number): string {
  const sentencesOf = (text: string) => text.split(/[。．.！!？?…」』”♪]+/).filter(Boolean)
  const clausesOf = (text: string) => text.split(/[，、； ]/)
  const said = sentencesOf(chinese)
  const all = textOf(words)
  const before = textOf(words.slice(0, end))
  if (said.length === sentencesOf(all).length)
    return clausesOf(said[sentencesOf(before).length - 1] ?? '').at(-1)!
  // 伝えて。帰ってこいって。 can be one sentence in Chinese.
  const clauses = said.flatMap(clausesOf)
  return clauses[Math.ceil((clauses.length * before.length) / all.length) - 1] ?? ''
}

/** Whether the clause has a subject, and so doesn't ask anybody: 雨が降って. */
function hasSubject(words: readonly Word[], te: number): boolean {
  const start = words.findLastIndex(({ surface }, i) => i < te && CLAUSE_START.test(surface)) + 1
  return words
    .slice(start, te)
    .some(
      (word, i, clause) =>
        word.surface === 'が' &&
        isTagged(word, '助詞-格助詞') &&
        !PERSON.test(clause[i - 1]?.surface ?? ''),
    )
}

/** Whether て only reports something: 寒くて, 食べなくて, 用事があって, 言われて and 来てくれて. */
function isReport(verb: Word, sentence: string, after: string, entries: DictIndex): boolean {
  const { surface, lemma } = verb
  return (
    !isTagged(verb, '動詞') ||
    // 踏まないであげて
    NEGATIVE.test(surface.replace(/.*ないで/, '')) ||
    surface.endsWith('く') ||
    lemma === 'ある' ||
    after.startsWith('さ') ||
    REPORTS.test(sentence) ||
    isPassive(verb) ||
    // 電気がまたついてて, but 待ってて
    (/.[てで]$/.test(surface) && !isVolitional(verb, entries))
  )
}

/** Returns what the て at `te` means at the end of its sentence. `after` is the text after it. */
export function linkAtEnd(
  line: AnalyzedLine,
  te: number,
  after: string,
  entries: DictIndex,
): 'ask' | 'why' | 'how' | 'open' {
  const verb = line.words[te - 1]!
  const { surface, lemma } = verb
  if (after.startsWith('よ') || PREPARES.test(surface)) return 'ask'
  const sentence = textOf(line.words.slice(0, te)).replace(/^.*[。．.！!？?…」』♪]/s, '')
  const feelsFirst = FEELS_FIRST.test(sentence)
  const reported = feelsFirst ? 'why' : 'open'
  if (isReport(verb, sentence, after, entries)) return reported
  const urges = URGES.test(sentence)
  const chinese = chineseAtEnd(line, te + 1)
  // 一番前にいたよ、花束持って
  if (COMPLETE_BEFORE.test(sentence) && /^.?[一-龥]着/.test(chinese)) return 'how'
  if (lemma === 'なる') return urges || BECOMES_FOR_ME.test(chinese) ? 'ask' : reported
  if (ASKS_AT_END.test(chinese)) return 'ask'
  if (feelsFirst) return FAVOURS.test(lemma) ? 'ask' : reported
  // 寝ちゃって
  if (/(?:[ちじ]ゃ|[てで]しま)っ$/.test(surface)) return urges ? 'ask' : reported
  if (urges || (ONCE_DONE.test(sentence) && isVolitional(verb, entries))) return 'ask'
  if (REPORTS_AT_END.test(chinese) || STORY.test(sentence) || FEELINGS.test(surface))
    return reported
  const isOnPurpose = /[てで](?:あげ|やっ|み)$/.test(surface) || isVolitional(verb, entries)
  const hasOwnSubject = hasSubject(line.words, te)
  return (isOnPurpose && !hasOwnSubject) || (chinese && (isOnPurpose || !hasOwnSubject))
    ? 'ask'
    : reported
}

/** Whether て makes a request, although the next line could continue the sentence. */
export const asksOutright = (line: AnalyzedLine, te: number, entries: DictIndex): boolean =>
  linkAtEnd(line, te, '', entries) === 'ask' &&
  (/(?:[とど]い|[てで]おい|[てで]っ)$/.test(line.words[te - 1]!.surface) ||
    ASKS_OUTRIGHT.test(chineseAtEnd(line, te + 1)))
