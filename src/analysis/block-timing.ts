import type { Cue } from '@/transcripts/subtitles/cue'
import type { WordBlock } from './blocks'

// Which block of a line is being spoken. A line that knows when each of its letters is spoken
// tells it; any other spreads its time over its blocks by how long they take to say.

/** The line as written: its blocks and times count in this text. */
export type TimedLine = Pick<Cue, 'begin' | 'end' | 'text' | 'times'>

type Spoken = Pick<WordBlock, 'kind' | 'top'>

const KANA = /[ぁ-ゖァ-ヺー]/g
/** っ is not among them: it takes as long as any other. */
const SMALL_KANA = /[ぁぃぅぇぉゃゅょゎァィゥェォャュョヮ]/g

const countOf = (text: string, letters: RegExp) => text.match(letters)?.length ?? 0

// The first that fits a mark decides.
const PAUSES: readonly [RegExp, number][] = [
  [/^\s*$/, 0.7],
  [/^\s*[-–—―]+\s*$/, 1.8],
  [/[…‥]/, 2.6],
  [/[。！!？?]/, 2.2],
  [/[、,]/, 1.5],
]
const OTHER_MARK = 1.3

/** How long a block takes to say, about in kana; for marks, how long the pause is. */
export function blockWeight({ kind, top }: Spoken): number {
  if (kind === 'punct') return PAUSES.find(([marks]) => marks.test(top))?.[1] ?? OTHER_MARK
  const kana = countOf(top, KANA)
  return Math.max(1, kana > 0 ? kana - countOf(top, SMALL_KANA) : top.length)
}

export const isSpoken = ({ kind, top }: Spoken): boolean =>
  kind !== 'punct' || /[\p{L}\p{N}]/u.test(top)

/** The last block that is more than a mark; -1 when there is none. */
export const lastSpokenBlock = (blocks: readonly Spoken[]): number => blocks.findLastIndex(isSpoken)

// The lists of starts end with one time more, at which the last block is over.

/**
 * By weights. With `isCapped` a short text in a long line is spoken at the given pace, and then
 * rests on its last block.
 */
export function blockStarts(
  { begin, end }: TimedLine,
  weights: readonly number[],
  msPerWeight: number,
  isCapped = true,
): number[] {
  const total = weights.reduce((sum, weight) => sum + weight, 0) || 1
  const lineMs = Math.max(1, end - begin)
  const spanMs = isCapped ? Math.min(lineMs, total * msPerWeight) : lineMs
  let done = 0
  const starts = weights.map(weight => {
    const start = begin + (done / total) * spanMs
    done += weight
    return start
  })
  return [...starts, begin + spanMs]
}

/** By the times of the line's letters; null when it has none that fit its text. */
export function blockStartsAtTimes(
  { end, text, times }: TimedLine,
  blocks: readonly Pick<WordBlock, 'start'>[],
): number[] | null {
  if (blocks.length === 0 || !times?.length || times.length !== text.length) return null
  const isRising = times.every((ms, i) => Number.isFinite(ms) && ms >= (times[i - 1] ?? ms))
  if (!isRising) return null
  const starts = blocks.map(({ start }) => times[Math.max(0, Math.min(start, times.length - 1))]!)
  return [...starts, Math.max(end, starts.at(-1)!)]
}

/** The block spoken at the position by weights, never past `limit`; -1 outside the line. */
export function activeBlock(
  positionMs: number,
  line: TimedLine,
  weights: readonly number[],
  msPerWeight: number,
  isCapped = true,
  limit = -1,
): number {
  if (weights.length === 0) return -1
  return blockAt(positionMs, line, blockStarts(line, weights, msPerWeight, isCapped), limit)
}

/** The same by the times of the line's letters; null when it has none that fit its text. */
export function blockAtTimes(
  positionMs: number,
  line: TimedLine,
  blocks: readonly Pick<WordBlock, 'start'>[],
  limit = -1,
): number | null {
  const starts = blockStartsAtTimes(line, blocks)
  return starts && blockAt(positionMs, line, starts, limit)
}

function blockAt(positionMs: number, line: TimedLine, starts: readonly number[], limit: number) {
  if (positionMs < line.begin || positionMs > line.end) return -1
  const count = starts.length - 1
  const last = limit >= 0 && limit < count ? limit : count - 1
  let i = 0
  while (i < last && starts[i + 1]! <= positionMs) i++
  return i
}
