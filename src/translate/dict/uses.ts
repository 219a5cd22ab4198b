import { PRINTED_FORMS } from '@/analysis/printed-forms'
import { isInKana, withoutSpaces } from '@/analysis/tokenizer/spaced-kana'
import { isKatakanaOnly, type Token, textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { verbBehind } from './clause-verb'
import { isIdiomPlain, isSaidIn } from './in-translation'
import { lineInKanji } from './kana-lines'
import { particleKind } from './particle-kind'
import { prepositionsOfNi } from './preposition'
import { thingBehind, thingsBefore } from './things-around'
import { type Ahead, isOfThing, isUsed, readUse, startsOf, type Use } from './use-rows'
import { type GlossTable, usesKey } from './words'

/** Captions have a space where writing has a mark: はい 今日は, で ある日. */
const withMarks = (line: string) =>
  line
    .replace(/(?<=^(?:はい|うん|ええ|え[ーっ]?と?|あー?|ああ|で|まあ))[ 　]/, '。')
    .replace(/(?<=[ぁ-ヿ一-龥々])[ 　](?=[ぁ-ヿ一-龥々\d])/g, '、')

/** One sign for each end of a sentence, also where the line ends without any, 嘘 for 噓, ない for 無い. */
const withEnds = (line: string) =>
  `${withMarks(line)
    .replace(/[㐀-\u9fff]/g, sign => PRINTED_FORMS.get(sign) ?? sign)
    .replace(/無(?=[いくかけさ])/g, 'な')
    .replace(/有(?=[るりっ])/g, 'あ')
    .replace(/[．.！!…」』♪]/g, '。')
    .replaceAll('?', '？')
    .replaceAll('，', '、')}。`

/** Behind it a sentence begins anew: ねえ、また来た. */
const CALL = /^(?:いいえ|いえ|ええ|ねえ|ねぇ|ほら|あの[さね]|てか|でも|あっ?|えっ?|うん|うわ)、/

/** The end of a question, also of one without marks. */
const ASKS = /(?:[？?][」』 　]*|(?:です|ます|た|の)か(?:ね|な|。)?|(?:です|ます|だ)よね|とか)$/

export type UsesInLine = {
  /** The use in this line. */
  here: string
  /** Whether the word is used so wherever it stands. */
  isOnly: boolean
  /** The most general first. */
  others: string[]
}

/** Nouns that mean one thing or another, depending on what one speaks of. 何 never does. */
const NAMES = /^名詞-(?:一般|サ変接続|形容動詞語幹|副詞可能)/

const OBJECT_AT_END = /[をが][^)]*$/

/** Words that go with anything. */
const LIGHT =
  /^(?:ある|いる|なる|する|できる|いく|行く|くる|来る|言う|いう|思う|すぎる|いい|よい|良い|すまない)$/

/** The {否定} of classes.txt: 会えない is 见不到, but 月一しか会えない tells when one does meet. */
const denies = (place: Use['place']) => place?.after.startsWith('(?:な[いかく') ?? false

/** きいて is about no door that goes きい: a row for the stem of a verb says so. */
const isOfOtherKind = ({ kind, place }: Use) => kind === '' && !place

/** The card of 別にする, 人気がある or 頭が上がらない is right as it is. */
const IS_SURE = /[ぁ-ん]|[成被受]|（(?!提示|[上里谁身])|^在、到/

/** The first use of に that says what the translation does: 新聞に叩かれる is 被……, as in 被报纸批评. */
function asTranslated<T extends Use>(uses: readonly T[], prepositions: string): T | undefined {
  const says = ({ chinese }: Use) =>
    [...prepositions].some(sign => chinese.replace(/（[^）]*）/g, '').includes(sign))
  const [usual] = uses
  const isSure = prepositions === '被' ? /[ぁ-ん]/ : IS_SURE
  if (!usual || isSure.test(usual.chinese) || says(usual)) return usual
  return uses.find(use => says(use) && !isSure.test(use.chinese)) ?? usual
}

type Found = UsesInLine & {
  /** Whether something around the word tells it. */
  isSpecific: boolean
}

/** How a word is used where it stands; null for one without uses of its own. */
export function usesInLine(table: GlossTable, line: AnalyzedLine, word: Word): UsesInLine | null {
  if (!isInKana(line.tokens)) return findUses(table, line, word)
  const plain = withoutSpaces(line.tokens, word)
  const found = findUses(table, { ...line, tokens: plain.tokens }, plain.word)
  if (found?.isSpecific) return found
  const written = lineInKanji(plain.tokens, plain.word)
  const inKanji = findUses(table, { ...line, tokens: written.tokens }, written.word)
  return inKanji?.isSpecific ? inKanji : found
}

function findUses(table: GlossTable, analyzed: AnalyzedLine, word: Word): Found | null {
  const { tokens, earlier = [], begun = '', rest = [], chinese = '' } = analyzed
  const { surface, reading, lemma, posDetail, start, end, tokenStart } = word
  const first = tokens[tokenStart]!.surface
  const line = withEnds(textOf([...tokens, ...rest]))
  const said = line.slice(0, start).replace(/^(?:.*[。？「『][ 　]*|、)/s, '')
  const saidBefore = textOf(earlier) + line.slice(0, start - said.length).replace(/[「『 　]+$/, '')
  // 「はい」なんて begins no sentence.
  const isBehindQuote =
    posDetail.startsWith('助詞') && /^[」』]$/.test(tokens[tokenStart - 1]?.surface ?? '')
  const before = isBehindQuote
    ? '」'
    : (said.length === start ? begun + said : said).replace(CALL, '')
  // The second of 釣れた釣れた is said of what the first one is.
  const saidOnce = (text: string): string =>
    isOfThing(posDetail) && surface.length > 1 && text.endsWith(surface)
      ? saidOnce(text.slice(0, -surface.length))
      : text
  const isStem = (form: string) => posDetail.startsWith('動詞') && form === first && form !== lemma
  const isOnlySo = /(?<!^|[が、])しか(?!け)[^、]*$/.test(before)
  const ahead = {
    text: saidOnce(before),
    wordStarts: startsOf(tokens, before.length - start),
    isAnswer: before === '' && ASKS.test(saidBefore),
  }
  // って at the beginning may go on with the line before.
  const kind = (particleKind(table, tokens, tokenStart, chinese) ?? posDetail).replace(
    /頭$/,
    begun ? '文' : '頭',
  )
  // Looked for only where a row asks for it.
  let verb: string | undefined
  const behindOfUse = ({ place }: Use, formEnd: number) => {
    if (!place?.isAtVerb) return line.slice(formEnd)
    verb ??= withEnds(verbBehind(tokens, tokenStart, kind.includes('人')))
    return place.after.includes('＋') ? verb : verb.replace(/^.*?＋/, '')
  }
  // だった has a meaning of its own; of でいいです the table knows the で.
  const places = new Map([
    [lemma, end],
    // サービスセンター is no サービス.
    ...(isKatakanaOnly(surface) ? [] : [[first, start + first.length] as const]),
    [surface, end],
    [`${surface}|${reading}`, end],
  ])
  const uses = [...places].reverse().flatMap(([form, formEnd]) =>
    (table.get(usesKey(form)) ?? [])
      .map(readUse)
      .filter(
        use =>
          kind.startsWith(use.kind) &&
          !(isOnlySo && denies(use.place)) &&
          !(isStem(form) && isOfOtherKind(use)),
      )
      .map(use => ({ ...use, behind: behindOfUse(use, formEnd) })),
  )
  const fits = (use: (typeof uses)[number], ahead: Ahead) =>
    isUsed(use, ahead, use.behind) &&
    (isOfThing(posDetail) || !isIdiomPlain(analyzed, use.chinese, table))
  const fitting = uses.filter(use => fits(use, ahead))
  // What きる does to a テレビ goes before what きっ does anywhere.
  const here =
    /^[にへ]$/.test(surface) && kind.startsWith('助詞-格助詞')
      ? asTranslated(fitting, prepositionsOfNi(analyzed, word, table))
      : (posDetail.startsWith('動詞-自立') && fitting.find(use => use.place)) || fitting[0]

  // As if it stood ahead: 鍵は？ かけた is 鍵はかけた, and 回したネジ is ネジ回した.
  const ofThing = (named: readonly Token[], isBehind: boolean) => {
    const name = textOf(named)
    const thing = {
      text: isBehind ? name : name.replace(/(?<![をが])$/, 'は'),
      named: name.replace(/[をが]$/, '').length,
      wordStarts: startsOf(named),
    }
    return uses.find(
      use => use.place && (!isBehind || OBJECT_AT_END.test(use.place.before)) && fits(use, thing),
    )
  }
  /** The カード of 銀行に行った。カードを忘れた is one of the bank. */
  function ofTopic(lines: readonly Token[]) {
    const sentences = withEnds(textOf(lines)) + line.slice(0, start - said.length)
    const last = sentences.split(/[。？「『]+/).findLast(sentence => sentence !== '') ?? ''
    // The signs between are in no place, but 銀行[^。]*＿ reaches over them.
    const topic = { text: `${last}、　${before}`, wordStarts: new Set<number>() }
    return uses.find(use => fits(use, topic))
  }
  function ofThingElsewhere(lines: readonly Token[]) {
    // The れ of 怒られる is about nothing by itself.
    if (posDetail.startsWith('接尾')) return
    const named = thingBehind(tokens, word)
    const behind = ofThing(named, true)
    // 足は痛いし、早い電車には…: the train is 早い, not the feet.
    const isOfNext = posDetail.startsWith('形容詞') && named.length > 0
    if (behind || isOfNext || LIGHT.test(lemma)) return behind
    if (NAMES.test(posDetail)) return ofTopic(lines)
    // うまく tells of its verb.
    if (!isOfThing(posDetail) || /^形容詞.*く$/.test(posDetail + surface)) return
    const things = thingsBefore(tokens, tokenStart, lines)
    return things.map(thing => ofThing(thing, false)).find(Boolean)
  }
  const isMeantHere = here?.place && here.place.before + here.place.after !== ''
  // People soon talk of something else: 重い外套 behind 口が… is heavy all the same.
  const ofEarlier = () => {
    const use = earlier.length > 0 ? ofThingElsewhere(earlier) : undefined
    return use && (chinese === '' || isSaidIn(chinese, use.chinese)) ? use : undefined
  }
  const found = isMeantHere ? here : (ofThingElsewhere([]) ?? ofEarlier() ?? here)
  if (!found) return null
  const others = new Set(uses.flatMap(({ chinese }) => chinese.split('/')))
  for (const own of found.chinese.split('/')) others.delete(own)
  return {
    here: found.chinese,
    isOnly: !found.place,
    isSpecific: found !== here || Boolean(isMeantHere),
    others: [...others].reverse(),
  }
}
