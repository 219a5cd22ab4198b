import { isTagged, type Token } from '@/analysis/tokens'

// What に says is told by the verb of its clause, which may stand far behind: 母に昨日買った花をあげた.

const SENTENCE_END = /^[。．.？?！!…」』♪]/
/** What makes a verb of 連絡: 連絡した, ご連絡ください, 連絡です. */
const DONE =
  /^(?:する|し|す|さ|せ|でき|いたし|致し|なさ|くださ|下さ|いただ|頂|お?願|よろしく|だ(?!け)|です|でし|なん|なの|って|[、。！!？?]|$)/
const THING = /^(?:名詞-(?!副詞可能|数|非自立|代名詞)|接頭詞)/
/** How the verb behind is done: 泣きながら渡す, 何も言わず渡す. */
const ASIDE =
  /^(?:(?:泣き|笑い|怒り|震え|歩き|走り|急ぎ|慌て|黙り|照れ).{0,2}(?:ながら|つつ)|(?:間違っ|泣い|笑っ|怒っ|震え|歩い|走っ|急い|慌て|黙っ|照れ)[てで](?!しま)|(?:言わ|思わ|忘れ|せ)ず)/
/** Of these one says towards whom: 肌に優しい石けん. */
const TOWARDS =
  /^(?:ない|優しい|やさしい|厳しい|強い|弱い|近い|詳しい|いい|良い|よい|悪い|甘い|冷たい|うるさい|細かい|等しい|乏しい|ふさわしい)$/
/** お迎えする, お越しいただく */
const HELPS = /^(?:する|いただく|頂く|くださる|下さる|なさる|いたす|致す|願う|申し上げる)$/
/** 影響が出るおそれがある is about 出る. */
const MAY_BE = /^(?:おそれ|恐れ|可能|見込み|見通し|予定|必要|方針|模様|場合)/
const MODIFIED = /^(?:名詞-(?!非自立|接尾)|接頭詞|助詞-連体化)/

const textFrom = (tokens: readonly Token[], start: number, end = tokens.length) =>
  tokens
    .slice(start, end)
    .map(({ surface }) => surface)
    .join('')

function isPredicate(tokens: readonly Token[], at: number): boolean {
  const token = tokens[at]!
  const behind = textFrom(tokens, at + 1, at + 3)
  if (token.surface === 'ない' && /^[がはも]$/.test(tokens[at - 1]!.surface)) return true
  if (isTagged(token, '動詞-自立'))
    return (
      !ASIDE.test(token.surface + behind) && !(token.conj === '連用形' && /^(?:行|来)/.test(behind))
    )
  // 早く言う is about 言う, and 新しい店ができた about できる.
  if (isTagged(token, '形容詞-自立'))
    return (
      (!/く(?![てな])/.test(token.surface + behind[0]) ||
        (behind[0] === '、' && TOWARDS.test(token.lemma))) &&
      (TOWARDS.test(token.lemma) || !isOfNoun(tokens, at))
    )
  return (
    (isTagged(token, '名詞-サ変接続') && DONE.test(behind)) ||
    (isTagged(token, '名詞-形容動詞語幹') && /^(?:[だで、。]|な[んの]|じゃ|$)/.test(behind))
  )
}

const behindEndings = (tokens: readonly Token[], verb: number) =>
  tokens
    .slice(verb + 1)
    .find(({ posDetail }) => !/^(?:助動詞|動詞-(?:接尾|非自立))/.test(posDetail))

/** The 買った of 買った花 tells of the flowers. */
function isOfNoun(tokens: readonly Token[], verb: number): boolean {
  const next = behindEndings(tokens, verb)
  return (
    next !== undefined &&
    tokens[tokens.indexOf(next) - 1]!.surface !== 'たら' &&
    (next.surface === '方' || (MODIFIED.test(next.posDetail) && !MAY_BE.test(next.surface)))
  )
}

/** 勉強には続けることが大事だ is about 大事. */
function isNamed(tokens: readonly Token[], verb: number): boolean {
  const next = behindEndings(tokens, verb)
  const at = next ? tokens.indexOf(next) : tokens.length
  return /^(?:こと|の)[がは](?!でき|出来)/.test(textFrom(tokens, at, at + 3))
}

/** 母に帰れって言われた is about 言う, but 母に会うって言った about 会う. */
const WITH_SOMEBODY =
  /^(?:会|聞|頼|もら|渡|あげ|謝|話|言|相談|電話|連絡|似|任|送|贈|返|貸|教|伝|見せ|払|勝|負|従|憧|出す|合う)/

/** 骨にひびが入ってると言われた, 問題があるとみられる and 公園があるっていい are about what is there. */
const REPORTED = /^(?:言われ|聞い|聞き|思|み[らて]|見[らて]|考え|信じ|感じ|いい|嬉し|うれし)/

/** やめろと言う, 飲みに誘う, 考える時間をくれる, but 会おうとする. */
function isAside(tokens: readonly Token[], verb: number, isOfSomebody: boolean): boolean {
  const { surface, lemma } = tokens[verb]!
  if (surface === lemma && isOfNoun(tokens, verb) && tokens[verb + 2]?.surface === 'を') return true
  const next = behindEndings(tokens, verb)
  if (/^(?:飲み|食べ|遊び)$/.test(surface) && tokens[verb + 1]?.surface === 'に') return true
  if (!/^助詞-格助詞-(?:引用|連語)/.test(next?.posDetail ?? '')) return false
  const behind = tokens.indexOf(next!) + 1
  const saying = textFrom(tokens, behind, behind + 3).replace(/^、/, '')
  return tokens[behind]?.lemma !== 'する' && (isOfSomebody || !REPORTED.test(saying))
}

function endOfQuote(tokens: readonly Token[], start: number): number {
  const end = tokens.findIndex(({ surface }, at) => at > start && surface === '」')
  return end < 0 || end + 1 === tokens.length ? start : end + 1
}

function verbOfClause(tokens: readonly Token[], particle: number, isOfSomebody: boolean): number {
  let first = -1
  const isTopic = /^(?:[、は]|でも|だって)$/.test(tokens[particle + 1]?.surface ?? '')
  let hasNoun = isTopic
  for (let at = particle + 1; at < tokens.length; at++) {
    // 犬に「待て」と言う
    if (tokens[at]!.surface === '「') at = endOfQuote(tokens, at)
    const { surface, posDetail } = tokens[at]!
    if (SENTENCE_END.test(surface)) break
    if (isPredicate(tokens, at) && !(isTopic && !isOfSomebody && isNamed(tokens, at))) {
      const isOther = hasNoun || (isOfSomebody && !WITH_SOMEBODY.test(surface))
      // 歴史に名を残した人 is about 残す.
      const isInside = !isTopic && tokens[at - 1]!.surface === 'を'
      if (
        !(isOther && isAside(tokens, at, isOfSomebody)) &&
        !(hasNoun && !isInside && isOfNoun(tokens, at))
      )
        return at
      if (first < 0) first = at
    } else if (/^名詞-(?!副詞可能|数|接尾)/.test(posDetail)) hasNoun = true
  }
  return first
}

/** The verb of a particle's clause with all behind, and ahead what it is said of: 花を＋あげた, also of 花あげた. */
export function verbBehind(
  tokens: readonly Token[],
  particle: number,
  isOfSomebody: boolean,
): string {
  const verb = verbOfClause(tokens, particle, isOfSomebody)
  if (verb < 0) return ''
  const isMarked = /^[をがにもは]$/.test(tokens[verb - 1]!.surface)
  const end = isMarked ? verb - 1 : verb
  let start = end
  while (start - 1 > particle && THING.test(tokens[start - 1]!.posDetail)) start--
  const thing = textFrom(tokens, start, end)
  if (!isMarked && /^お|^ご/.test(thing) && HELPS.test(tokens[verb]!.lemma))
    return `＋${textFrom(tokens, start)}`
  const mark = isMarked ? tokens[end]!.surface : 'を'
  return `${thing && thing + mark}＋${textFrom(tokens, verb)}`
}
