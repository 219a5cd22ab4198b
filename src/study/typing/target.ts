import { toTopKana, type WordBlock } from '@/analysis/blocks'
import type { StudyLang } from '@/core/lang/packs'
import { latticeMatcher, type Matcher, type SpellingEdge } from './lattice'
import { isSilentUnit, latinKeysFor, spellingsOf } from './spellings'

/** What is to be typed of a line, and what is shown of it meanwhile. */
export type TypingTarget = {
  groups: readonly TypingGroup[]
  /** Of the line; the study language where it isn't known. */
  lang?: StudyLang
  /** What is typed, one after the other. */
  units: readonly string[]
  /** All units in one. */
  kana: string
  /** "direct" leaves the keys to the matcher; without it, romaji become kana. */
  mode?: 'direct'
  matcher?: Matcher
}

/** A word of the line. */
export type TypingGroup = {
  chars: readonly TypingChar[]
  /** Stands small below it. */
  hint: string | null
  /** Whether a rule parts it from its hint. */
  underline: boolean
  /** The index of its block. */
  block: number
  kind: WordBlock['kind']
}

export type TypingChar = {
  ch: string
  /** Shown only, or typed as part of a unit. */
  typable: boolean
  /** The index of its unit; -1 for what isn't typed. */
  unit: number
  /** What is typed for it, where that is something else. */
  kana?: string
}

export type TypingBlock = Pick<WordBlock, 'kind' | 'top' | 'bottom'>

/** Lines without letters can't be typed. */
export const practisable = (target: TypingTarget): boolean => target.units.length > 0

const SMALL = /^[ぁぃぅぇぉゃゅょゎ]$/
/** A small kana after one of these stands for itself. */
const ALONE = /[っーんぁぃぅぇぉゃゅょゎ]$/

/** What is heard besides, or who speaks: [音楽], （笑） */
const ASIDES = /\[[^[\]]*\]|[（(][^（()）]{1,12}[）)]/g
/** The 話者1： or "John Smith:" before what they say, but not a time: 3：30に */
const SPEAKERS =
  /^(?:- ?)?(?!\p{Ll})[^\s、。！？：:]{1,12}(?: [\p{Lu}\d][^\s:]*){0,2}(?:(?<!\d)[：:]|[：:](?!\d))/gmu
const UNSAID = [ASIDES, SPEAKERS]

/** Which blocks are said aloud. A line that stands in round brackets as a whole is: a thought. */
function saidBlocks(blocks: readonly TypingBlock[]): boolean[] {
  const written = blocks.map(({ kind, top, bottom }) => (kind === 'kanji' && bottom) || top)
  const line = written.join('')
  const rest = UNSAID.reduce((text, pattern) => text.replace(pattern, ''), line)
  const isThought = !/[\p{L}\p{N}]/u.test(rest)
  const parts = UNSAID.flatMap(pattern => [...line.matchAll(pattern)]).filter(
    ({ 0: part }) => !isThought || part.startsWith('['),
  )
  let at = 0
  return written.map(text => {
    const start = at
    at += text.length
    return !parts.some(({ index, 0: part }) => start >= index && start < index + part.length)
  })
}

/** Japanese, typed as it reads. */
export function practiceTarget(blocks: readonly TypingBlock[]): TypingTarget {
  const units: string[] = []
  const isSaid = saidBlocks(blocks)
  const groups = toGroups(blocks, ({ kind, top, bottom }, index) => {
    const isKatakana = kind.startsWith('katakana')
    const typed = [...(isKatakana ? toTopKana(top) : top)]
    const firstUnit = units.length
    const chars = [...top].map((ch, i): TypingChar => {
      const kana = typed[i] ?? ch
      if (!isSaid[index] || !/^[ぁ-ゔー]$/.test(kana)) return { ch, typable: false, unit: -1 }
      const isFirst = units.length === firstUnit
      if (!isFirst && SMALL.test(kana) && !ALONE.test(units.at(-1)!))
        units.push(units.pop()! + kana)
      else units.push(kana)
      return { ch, typable: true, unit: units.length - 1, ...(kana !== ch && { kana }) }
    })
    const isRead = kind === 'kanji'
    return {
      chars,
      hint: isKatakana || isRead ? bottom : null,
      underline: isRead && bottom !== null,
    }
  })
  return { groups, units, kana: units.join('') }
}

/** Languages written with letters, typed letter by letter. */
export function directTarget(blocks: readonly TypingBlock[]): TypingTarget {
  const units: string[] = []
  const groups = letterGroups(blocks, top =>
    graphemesOf(top.normalize('NFC')).map(ch =>
      typingChar(ch, isTyped(ch.toLowerCase()) ? units.push(ch.toLowerCase()) - 1 : -1),
    ),
  )
  return matchedTarget(groups, units, {
    // On some keyboards the marks of ế are keys of their own. They needn't be typed.
    read: latticeMatcher(spellingLattice(units), units.length, { free: key => /\p{M}/u.test(key) }),
    keysFor: unit => latinKeysFor(units[unit]!),
  })
}

/** A letter or digit, unless it is of a script that the user has no keys for, as in "the letter あ". */
const isTyped = (unit: string): boolean =>
  /[\p{L}\p{N}]/u.test(unit) && latinKeysFor(unit).length > 0

/** `unit` is -1 for what isn't typed. */
export const typingChar = (ch: string, unit: number): TypingChar => ({
  ch,
  typable: unit >= 0,
  unit,
})

/** Words that show only what is written. */
export function letterGroups(
  blocks: readonly TypingBlock[],
  toChars: (top: string) => TypingChar[],
): TypingGroup[] {
  const isSaid = saidBlocks(blocks)
  return toGroups(blocks, ({ top }, index) => ({
    chars: isSaid[index] ? toChars(top) : graphemesOf(top).map(ch => typingChar(ch, -1)),
    hint: null,
    underline: false,
  }))
}

export const matchedTarget = (
  groups: readonly TypingGroup[],
  units: readonly string[],
  matcher: Matcher,
): TypingTarget => ({ groups, units, kana: units.join(''), mode: 'direct', matcher })

/** Every way to type the units. Those without a sound may be jumped over. */
export const spellingLattice = (units: readonly string[]): SpellingEdge[][] =>
  units.map((unit, i) => {
    const targets = [i + 1]
    for (let next = i + 1; next < units.length && isSilentUnit(units[next]!); next++) {
      targets.push(next + 1)
    }
    return spellingsOf(unit).flatMap(keys => targets.map(to => ({ to, keys })))
  })

/** One group for each block that shows something. */
function toGroups(
  blocks: readonly TypingBlock[],
  toGroup: (block: TypingBlock, index: number) => Pick<TypingGroup, 'chars' | 'hint' | 'underline'>,
): TypingGroup[] {
  return blocks.flatMap((block, index) => {
    if (block.top === '') return []
    const top = block.top.replace(/\r\n|[\r\n]/g, ' ')
    return [{ ...toGroup({ ...block, top }, index), block: index, kind: block.kind }]
  })
}

export const graphemesOf = (text: string): string[] =>
  'Segmenter' in Intl
    ? Array.from(new Intl.Segmenter().segment(text), part => part.segment)
    : [...text]
