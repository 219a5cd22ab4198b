import { split } from 'sentence-splitter'

// Where sentences end, in all languages that can be studied. The phone's script engine can't tell.

const SENTENCE_ENDS = [...'.．。｡?？؟!！।॥۔']

/** What a name follows, so that no sentence ends with it. Capital letters make no difference. */
const TITLES = [
  'Mr. Mrs. Ms. Dr. Prof. St. Mt. Rev. Capt. Col. Gen. Lt. Sgt. Gov. Sen. Rep. vs.',
  'Sr. Sra. Srta. Dra. Dña. Ud. Uds. Av. Avda. Exmo. Exma. Profa. MM. Mme. Mlle. Mgr.',
  'Hr. Hrn. Fr. Frl. z. Sig. Dott. Avv. Ing. Dhr. Mevr. Mw. Drs.',
  'г-н. г-жа. ул. пл. просп. проф. акад. св. TP. ThS. TS. PGS. GS. BS. डॉ. प्रो. श्री. د. أ.',
].flatMap(titles => titles.split(' '))

/** What a number follows. */
const BEFORE_NUMBERS = [
  'no nos nr núm p pp pág págs s vol fig abb kap art kl approx ca env стр гл рис д',
  'jan feb mar apr jun jul aug sep sept oct nov dec janv févr avr juil déc',
].flatMap(words => words.split(' '))
const NUMBERED = new RegExp(String.raw`(^|[\s(])(${BEFORE_NUMBERS.join('|')})\.(?=\s+\d)`, 'gi')

const OPTIONS = {
  SeparatorParser: { separatorCharacters: SENTENCE_ENDS },
  AbbrMarker: {
    language: {
      ABBREVIATIONS: [],
      PREPOSITIVE_ABBREVIATIONS: TITLES,
      EXCLAMATION_WORDS: [],
    },
  },
}

const PAIRS = ['「」', '『』', '（）', '()', '[]', '【】', '《》', '［］', '{}', '""']

/** What closes a quotation after its last sentence, and not "’tis" or a quotation that follows. */
const CLOSING =
  /^(?:[」』）】〉》］｣]|[”“’»"')\]]+(?=[\s\p{P}]|$)|[”’"](?=[\p{Script=Han}ぁ-ヿ])|”(?=\d))+/u
/** Further marks of the same end: "Куда?..", "«¿Vienes?».", "“你去吗？”。" */
const MORE_MARKS = /^(?:[。！？]+|\s?[.!?]+(?=[\s\p{P}]|$))/u
/** "（笑）" and the like belong to what was said before. */
const ASIDE =
  /^\s*[（(](?:[^()（）]{0,4}笑[^()（）]{0,2}|泣|汗|涙|怒|拍手|哭|laugh(?:s|ter)|applause)[)）]/i
/**
 * The splitter wants a space right after a full stop, and looks into no "…": “Yes.” She left. Behind
 * a number it wants a letter: Nació en 1990. ¿Y tú?
 */
const MISSED_END = /(?:[.!?…][”“’»"')\]]+|\d\.)\s+(?=[“„"«‘’]?[\p{Lu}¿¡])/gu

/**
 * Nor does it look for ends within Japanese quotations: 「はい。」彼は笑った。 But what is said to be
 * said goes on: 「はい。」と言った。
 */
function quotedEnds(line: string): number[] {
  const ends: number[] = []
  let depth = 0
  for (const { 0: mark, index } of line.matchAll(/[「『]|[。！？!?…]?[」』]/g)) {
    const end = index + mark.length
    depth = /[「『]/.test(mark) ? depth + 1 : Math.max(0, depth - 1)
    if (depth === 0 && mark.length > 1 && GOES_ON_ANEW.test(line.charAt(end))) ends.push(end)
  }
  return ends
}

const GOES_ON_ANEW = /[「『\p{Script=Han}ァ-ヺ]/u

/** Marks that end no sentence, by what stands before them. */
const WITHIN = [
  // "J. K. Rowling". With "I", a sentence can end.
  /(?:^|[\s.(])(?!I)\p{Lu}\.\s+$/u,
  // "am 3. Oktober", "im 19. Jahrhundert"
  /(?:^|\s)(?:am|vom|zum|beim|im|ab|bis|seit|de[rnms]|die|das|diese[rnms]?|jede[rnms]?)\s+\d{1,3}\.\s+$/i,
  // Thai has the full stop for abbreviations only.
  /[\u0E00-\u0E7F]\.\s*$/,
  // "в г. Москве", but not "в 1990 г."
  /[^\d\s]\s+г\.\s+$/,
  // "2. 水を入れる"
  /^[\d０-９]{1,2}[.．]\s*$/,
  // "Yahoo!ニュース", "モーニング娘。の曲"
  /(?:Yahoo!|モーニング娘。)\s*$/,
]

/** By what stands before and after. */
const WITHIN_BOTH: readonly (readonly [before: RegExp, after: RegExp])[] = [
  // "https://a.example/?page=2"
  [/\?$/, /^[\w.%[\]-]+=/],
  // "え？と思った"
  [/[！!？?]$/, /^(?:[のがをにはともへ]\p{Script=Han}|とい[うえっ]|って)/u],
  // "３．５"
  [/[\d０-９]．$/, /^[\d０-９]/],
  // "3. März"
  [/(?:^|\D)\d{1,2}\.\s+$/, /^(?:Jan|Jän|Feb|März|Apr|Mai|Jun|Jul|Aug|Sep|Okt|Nov|Dez)/],
  // "EE. UU.", "JJ. OO."
  [/(?:^|[\s(])(\p{Lu})\1\.\s+$/u, /^(\p{Lu})\1\./u],
]

/** A small letter goes on after these: "etc. and", “Go!” she cried. */
const SOFT_END = /[.”“’»"')\]]\s*$/
/** „Los!“, rief sie. —¡Vete! —gritó ella. */
const GOES_ON = /^(?:[,;]|[—–-]\s?\p{Ll})/u

/** As much of a text as the longest of these looks at. */
const MAX_CONTEXT = 40

/** Whether the mark that ends `before` ends no sentence. */
const isWithin = (before: string, after: string, isInLowerCase: boolean): boolean =>
  (!isInLowerCase && (GOES_ON.test(after) || (SOFT_END.test(before) && /^\p{Ll}/u.test(after)))) ||
  WITHIN.some(mark => mark.test(before)) ||
  WITHIN_BOTH.some(([last, next]) => last.test(before) && next.test(after))

/** What nothing in a text parts: the transcripts of machines can be a single line without a mark. */
const ENDLESS = /[^\n.．。｡?？؟!！।॥۔]{2000,}/g
/** Up to where a phrase seems to begin: behind a space or a comma, or at the next word in kanji. */
const PIECE = /.{40,90}?(?:[\s、，,]+|(?<=[ぁ-ゖ])(?=[\p{Script=Han}ァ-ヺ]))|.{1,90}/gu

/** The sentences of a plain text. None goes on over a line break, or for pages. */
export const toSentences = (text: string): string[] =>
  text
    .replace(ENDLESS, words => (words.match(PIECE) ?? []).join('\n'))
    .split('\n')
    .flatMap(sentencesOf)
    .filter(Boolean)

function sentencesOf(line: string): string[] {
  const ends = [
    ...split(withoutLooseMarks(line).replace(NUMBERED, '$1$2_'), OPTIONS).flatMap(
      ({ type, range }) => (type === 'Sentence' ? range[0] : []),
    ),
    ...Array.from(line.matchAll(MISSED_END), ({ 0: end, index }) => index + end.length),
    ...quotedEnds(line),
  ]
  // Some people write everything in lower case.
  const isInLowerCase = /^\P{L}*\p{Ll}/u.test(line)
  const starts = [0]
  for (let end of ends.sort((a, b) => a - b)) {
    for (const belongsBefore of [MORE_MARKS, CLOSING, MORE_MARKS, ASIDE, CLOSING, /^\s+/]) {
      end += belongsBefore.exec(line.slice(end))?.[0].length ?? 0
    }
    const start = starts.at(-1)!
    if (end <= start) continue
    const before = line.slice(Math.max(start, end - MAX_CONTEXT), end)
    if (!isWithin(before, line.slice(end), isInLowerCase)) starts.push(end)
  }
  return starts.map((start, i) => line.slice(start, starts[i + 1]).trim())
}

/** The splitter looks for no end after a bracket or a quotation that somebody forgot to close. */
function withoutLooseMarks(line: string): string {
  let text = line
  for (const [open = '', close = ''] of PAIRS) {
    let opened = -1
    for (let at = 0; at < line.length; at++) {
      if (opened >= 0 && line[at] === close) opened = -1
      else if (opened < 0 && line[at] === open) opened = at
    }
    if (opened >= 0) text = `${text.slice(0, opened)}_${text.slice(opened + 1)}`
  }
  return text
}
