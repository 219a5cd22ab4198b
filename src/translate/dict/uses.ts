import { isKatakanaOnly, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { GlossTable } from './words'

/** The key of a word's uses; scripts/make-zh-gloss/uses.txt explains what their rows say. */
export const usesKey = (form: string): string => `＿${form}`

type Use = { kind: string; chinese: string; place?: { before: RegExp; after: RegExp } }

const ROW = /^\[(.*?)\](?: ([^：]*)＿([^：]*))?：(.+)$/
const DIGIT = '[0-9０-９〇一二三四五六七八九十百千万億何]'
const COUNTERS = '年月日時分円回人個本枚台度歳代点'

/**
 * What stands before a verb, as people say it: 鍵を＿ is also 鍵かける and 鍵をちゃんとかける. The 手 of
 * 手を＿ is no part of 相手.
 */
const asSaid = (before: string): string =>
  before
    .replace(/(^|[(|:])([一-龥])(?=[をがにはも|)[])/g, (found, start: string, sign: string) =>
      COUNTERS.includes(sign)
        ? found
        : `${start}(?:(?<![一-龥])|(?<=[一大小両片今日晩朝夜前]))${sign}`,
    )
    .replace(/(?<=[一-龥ァ-ヶー)])に\??$/, '(?:に[^、。をがにで]{0,6}|[はも、])?')
    .replace(
      /(?:[をが]|\[[をがはもに、]*[をが][をがはもに、]*\])\??$/,
      particles =>
        `(?:[をがはも${particles.includes('に') ? 'に' : ''}][^、。をがにで]{0,6}|って|、)?`,
    )

function readUse(row: string): Use {
  const [, kind = '', before = '', after, chinese = ''] = ROW.exec(row) ?? []
  if (after === undefined) return { kind, chinese }
  const compile = (pattern: string) => new RegExp(pattern.replaceAll('\\d', DIGIT))
  return {
    kind,
    chinese,
    place: {
      before: compile(`(?:${/^(?:動|形容)詞/.test(kind) ? asSaid(before) : before})$`),
      after: compile(`^(?:${after})`),
    },
  }
}

/** One sign for each end of a sentence, also where the line ends without any. */
const withEnds = (line: string) =>
  `${line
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

/** How a word is used where it stands; null for one without uses of its own. */
export function usesInLine(
  table: GlossTable,
  tokens: readonly Token[],
  { surface, reading, lemma, posDetail, start, end, tokenStart }: Word,
): UsesInLine | null {
  const first = tokens[tokenStart]!.surface
  const line = withEnds(tokens.map(token => token.surface).join(''))
  const before = line.slice(0, start).replace(/^.*[。？「『]/s, '')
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
      .filter(({ kind }) => posDetail.startsWith(kind))
      .map(({ chinese, place }) => ({
        chinese,
        place,
        isHere: !place || (place.before.test(before) && place.after.test(line.slice(formEnd))),
      })),
  )
  const found = uses.find(({ isHere }) => isHere)
  if (!found) return null
  const others = new Set(uses.map(({ chinese }) => chinese))
  others.delete(found.chinese)
  return { here: found.chinese, isOnly: !found.place, others: [...others].reverse() }
}
