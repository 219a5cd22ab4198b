import type { TextRun } from '@/design/text/ta-layout'
import { isKatakanaWord, type StackedToken } from '@/ui/transcript/tokens'
import type { InkSegment } from './types'

/** A word on a card: its reading and, if that differs, its written form or its English origin. */
export type CardBlock = { top: string; bottom: string | null }

const PUNCTUATION = /^[、。，．！？!?…・「」『』（）]+$/

export const isPunctuation = (text: string): boolean => PUNCTUATION.test(text)

/** An opening bracket belongs to the next word. */
const OPENING = /[「『（]$/

/**
 * Returns the written form below the reading, if any. A loan word's English isn't part of the text.
 */
export const writtenForm = ({ top, bottom }: CardBlock): string | null =>
  bottom && !isKatakanaWord(top) ? bottom : null

export const textOf = (blocks: readonly CardBlock[]): string =>
  blocks.map(block => writtenForm(block) ?? block.top).join('')

export function plainToken(block: CardBlock): StackedToken {
  const kanji = writtenForm(block)
  return { runs: [{ kind: 'text', text: block.top }], ...(kanji && { kanji }) }
}

const joined = (runs: readonly TextRun[]) => runs.map(({ text }) => text).join('')

/** Merges punctuation such as "。" into the preceding word, unless that has kanji below it. */
export function mergePunct(tokens: readonly StackedToken[]): StackedToken[] {
  const merged: StackedToken[] = []
  for (const token of tokens) {
    const previous = merged.at(-1)
    const text = joined(token.runs)
    const canMerge =
      previous &&
      !previous.kanji &&
      !token.kanji &&
      !token.footnote &&
      isPunctuation(text) &&
      ![text, joined(previous.runs)].some(part => OPENING.test(part))
    if (canMerge)
      merged[merged.length - 1] = { ...previous, runs: [...previous.runs, ...token.runs] }
    else merged.push(token)
  }
  return merged
}

export const tokensOf = (blocks: readonly CardBlock[]): StackedToken[] =>
  mergePunct(blocks.map(plainToken))

/** Splits a word so that only the characters that need a reading get one. */
export function rubyParts(reading: string, written: string): InkSegment[] {
  const readingChars = [...reading]
  const writtenChars = [...written]
  const shorter = Math.min(readingChars.length, writtenChars.length)
  let start = 0
  while (start < shorter && readingChars[start] === writtenChars[start]) start++
  let end = 0
  while (end < shorter - start && readingChars.at(-1 - end) === writtenChars.at(-1 - end)) end++

  const base = writtenChars.slice(start, writtenChars.length - end).join('')
  const rt = readingChars.slice(start, readingChars.length - end).join('')
  if (!base || !rt) return [{ base: written }]
  const before = writtenChars.slice(0, start).join('')
  const after = writtenChars.slice(writtenChars.length - end).join('')
  return [...(before ? [{ base: before }] : []), { base, rt }, ...(after ? [{ base: after }] : [])]
}

export const inkRow = (blocks: readonly CardBlock[]): InkSegment[] =>
  blocks.flatMap(block => {
    const written = writtenForm(block)
    return written ? rubyParts(block.top, written) : [{ base: block.top }]
  })
