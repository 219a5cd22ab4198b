import { PRINTED_FORMS } from '@/analysis/printed-forms'
import { hasKanji, isKatakanaOnly, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { unmarkedEnds } from './sentence-ends'
import { thingBehind, thingsBefore } from './things-around'
import type { GlossTable } from './words'

/** The key of a word's uses; scripts/make-zh-gloss/uses/ explains what their rows say. */
export const usesKey = (form: string): string => `＿${form}`

type Use = { kind: string; chinese: string; place?: { before: string; after: string } }

const ROW = /^\[(.*?)\](?: ([^：]*)＿([^：]*))?：(.+)$/
const DIGIT = '[0-9０-９〇一二三四五六七八九十百千万億何]'
const COUNTERS = '年月日時分円回人個本枚台度歳代点'

/**
 * What people put between a thing and its verb: 鍵をちゃんとかける, 雪を、そっと払う. It is no clause, as
 * in 何があっても起きない.
 */
const BETWEEN =
  '、?(?:(?:急|本当|すぐ|一緒|絶対|先|勝手|完全|きれい)に)?(?:(?!ても|ては|たら|れば)[^、。をがにで]){0,6}'

/** 布団ちゃんとかけて and 招待状、もう出した: with no particle at all. */
const HOW = [
  'ちゃんと|しっかり|一応|とりあえず|ちょっと|少し|もうちょっと|もう少し|だいぶ|かなり|ずいぶん|結構|けっこう',
  'めっちゃ|めちゃくちゃ|すごく|すごい|超|いっぱい|たくさん|全部|ほとんど|あんまり|あまり|そんなに|全然',
  'もう|まだ|また|よく|すぐ|早く|さっき|やっと|ついに|とっくに|そろそろ|だんだん|どんどん|なかなか|ずっと',
  '今|今日|昨日|明日|最近|毎日|いつも|たまに|たぶん|絶対|直接|やっぱり|やっぱ|なんか|ほんと|マジで|まじで',
  `(?:ほんと|本当|先|勝手|急|一緒|普通|一気)に|誰か|${DIGIT}[回個つ本枚]`,
].join('|')
const HOW_AT_END = new RegExp(`、?(?:${HOW}){1,2}$`)

/** 煙ばっかり出る, 名前までつける. */
const ONLY = 'ばっかり|ばっか|ばかり|しか|だけ|まで|とか|なんか|なんて'

const isOfThing = (kind: string) => /^(?:動|形容)詞/.test(kind)

/**
 * What stands before a verb, as people say it: 鍵を＿ is also 鍵かける. But 靴が＿ isn't 靴を＿, for
 * 靴を履いて入った is not about shoes that went in.
 */
const asSaid = (before: string): string =>
  before
    .replace(/(?<=[一-龥ァ-ヶー)])に\??$/, `(?:に${BETWEEN}|[はも、])?`)
    .replace(
      /(?:[をが]|\[[をがはもに、]*[をが][をがはもに、]*\])\??$/,
      particles => `(?:[がはも${particles.replaceAll(/[^をに]/g, '')}]${BETWEEN}|${ONLY}|って|、)?`,
    )

/** What stands behind a noun, as people say it: ＿を使 is also 頭使って. */
const asSaidAfter = (after: string): string =>
  after.replace(
    /(^|\(\?:|\|)([がを])(?=[^|)(]|\(\?:)/g,
    '$1(?:$2|[はも、]|(?!から|まで|[なのはもとにで]))',
  )

const textOf = (tokens: readonly Token[]) => tokens.map(({ surface }) => surface).join('')

/** What a verb is about, where it stands elsewhere; `length` is that of its name alone. */
type Thing = { text: string; length: number; wordStarts: ReadonlySet<number> }

/** Where each token begins, of which `first` is at `at`. */
function startsOf(tokens: readonly Token[], at = 0): Set<number> {
  const starts = new Set<number>()
  for (const { surface } of tokens) {
    starts.add(at)
    at += surface.length
  }
  return starts
}

/** The 手 of 手を＿ is no part of 相手, but there is one in 両手, and 飯 in 晩飯. */
function isOfOtherWord(before: string, at: number, wordStarts: ReadonlySet<number>): boolean {
  const [sign = '', next = ''] = before.slice(at)
  return (
    hasKanji(sign) &&
    !hasKanji(next) &&
    !`${COUNTERS}${DIGIT}`.includes(sign) &&
    hasKanji(before[at - 1] ?? '') &&
    !'一大小両片今晩朝昼夜'.includes(before[at - 1]!) &&
    !wordStarts.has(at)
  )
}

function readUse(row: string): Use {
  const [, kind = '', before = '', after, chinese = ''] = ROW.exec(row) ?? []
  return { kind, chinese, ...(after !== undefined && { place: { before, after } }) }
}

const compile = (pattern: string) => new RegExp(pattern.replaceAll('\\d', DIGIT))

/** One sign for each end of a sentence, also where the line ends without any, and 嘘 for 噓. */
const withEnds = (line: string) =>
  `${line
    .replace(/[㐀-\u9fff]/g, sign => PRINTED_FORMS.get(sign) ?? sign)
    .replace(/[．.！!…」』♪]/g, '。')
    .replaceAll('?', '？')
    .replaceAll('，', '、')}。`

export type UsesInLine = {
  /** The use in this line. */
  here: string
  /** Whether the word is used so wherever it stands. */
  isOnly: boolean
  /** The most general first. */
  others: string[]
}

const OBJECT_AT_END = /[をが][^)]*$/

/** Verbs that go with anything. */
const LIGHT = /^(?:ある|いる|なる|する|できる|いく|行く|くる|来る|言う|いう|思う|すぎる)$/

/** How a word is used where it stands; null for one without uses of its own. */
export function usesInLine(
  table: GlossTable,
  { tokens, earlier = [] }: AnalyzedLine,
  word: Word,
): UsesInLine | null {
  const { surface, reading, lemma, posDetail, start, end, tokenStart } = word
  const first = tokens[tokenStart]!.surface
  const line = withEnds(textOf(tokens))
  const ends = unmarkedEnds(tokens)
  const before = line
    .slice(ends.findLast(at => at <= start) ?? 0, start)
    .replace(/^.*[。？「『]/s, '')
  const behindOf = (formEnd: number) => {
    const next = ends.find(at => at >= formEnd) ?? line.length
    return line.slice(formEnd, next) + (next < line.length ? '。' : '')
  }
  const wordStarts = startsOf(tokens, before.length - start)
  const isHere = ({ kind, place }: Use, behind: string, thing?: Thing): boolean => {
    if (!place) return true
    const said = isOfThing(kind) ? asSaid(place.before) : place.before
    const isBefore = compile(`(?:${said})$`)
    const isAfter = compile(
      `^(?:${kind.startsWith('助詞') ? place.after : asSaidAfter(place.after)})`,
    )
    if (!isAfter.test(behind)) return false
    if (thing) {
      const at = isBefore.exec(thing.text)?.index ?? thing.length
      return at < thing.length && !isOfOtherWord(thing.text, at, thing.wordStarts)
    }
    const things = said === place.before ? [before] : [before, before.replace(HOW_AT_END, '')]
    // 値段のつけ方 is how one does 値段をつける.
    if (isOfThing(kind) && behind.startsWith('方')) things.push(before.replace(/の$/, ''))
    return things.some(text => {
      const found = isBefore.exec(text)
      return found !== null && !(isOfThing(kind) && isOfOtherWord(text, found.index, wordStarts))
    })
  }
  // だった has a meaning of its own; of でいいです the table knows the で.
  const places = new Map([
    [lemma, end],
    // サービスセンター is no サービス.
    ...(isKatakanaOnly(surface) ? [] : [[first, start + first.length] as const]),
    [surface, end],
    [`${surface}|${reading}`, end],
  ])
  const uses = [...places]
    .reverse()
    .flatMap(([form, formEnd]) =>
      (table.get(usesKey(form)) ?? [])
        .map(row => ({ ...readUse(row), behind: behindOf(formEnd) }))
        .filter(({ kind }) => posDetail.startsWith(kind)),
    )
  const here = uses.find(use => isHere(use, use.behind))
  const isSpecific = here?.place && here.place.before + here.place.after !== ''
  const isVerb = posDetail.startsWith('動詞') && !LIGHT.test(lemma)
  const ofThing = (named: readonly Token[], isBehind: boolean) => {
    const name = textOf(named)
    const thing = {
      // As if it stood ahead: 鍵は？ かけた is 鍵はかけた, and 回したネジ is ネジ回した.
      text: isBehind ? name : name.replace(/(?<![をが])$/, 'は'),
      length: name.replace(/[をが]$/, '').length,
      wordStarts: startsOf(named),
    }
    return uses.find(
      use =>
        use.place &&
        (!isBehind || OBJECT_AT_END.test(use.place.before)) &&
        isHere(use, use.behind, thing),
    )
  }
  const ofOthers = () =>
    thingsBefore(tokens, tokenStart, earlier)
      .map(thing => ofThing(thing, false))
      .find(Boolean)
  const found = isSpecific
    ? here
    : (ofThing(thingBehind(tokens, word), true) ?? (isVerb ? ofOthers() : undefined) ?? here)
  if (!found) return null
  const others = new Set(uses.map(({ chinese }) => chinese))
  others.delete(found.chinese)
  return { here: found.chinese, isOnly: !found.place, others: [...others].reverse() }
}
