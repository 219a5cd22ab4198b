import type { StudyCue } from '@/analysis/item-study'
import type { TextRun } from '@/design/text/ta-layout'
import { hitRangesInTops, orderedHits, type SpeechHit, topStarts } from '@/ui/transcript/hits'

/** A word of a card's line, or part of one. */
export type QuickToken = {
  /** The reading. */
  runs: TextRun[]
  /** The written form, if it differs. */
  kanji?: string
  /** Whether it belongs to the card's speech point. */
  current: boolean
}

/**
 * Splits a line into tokens. Two points that meet within a word become two tokens, so that one can
 * be highlighted.
 */
export function quickTokens(cue: StudyCue, isCurrent: (hit: SpeechHit) => boolean): QuickToken[] {
  const { blocks } = cue.analysis
  const hits = orderedHits(cue)
  const ranges = hitRangesInTops(cue).map(range => ({
    ...range,
    current: isCurrent(hits[range.no]!),
  }))
  const starts = topStarts(blocks)
  return blocks.flatMap(({ top, bottom }, i) => {
    const first = starts[i]!
    const last = first + top.length
    if (bottom) return [{ ...tokenOf(top, first), kanji: bottom }]
    const cuts = ranges
      .filter(({ start }, no) => start > first && start < last && ranges[no - 1]?.end === start)
      .map(({ start }) => start)
    return [first, ...cuts].map((from, no) =>
      tokenOf(top.slice(from - first, (cuts[no] ?? last) - first), from),
    )
  })

  function tokenOf(text: string, from: number): QuickToken {
    const within = ranges.filter(({ start, end }) => start < from + text.length && end > from)
    const runs: TextRun[] = []
    let done = 0
    const addText = (to: number) => {
      if (to > done) runs.push({ kind: 'text', text: text.slice(done, to) })
    }
    for (const { start, end, cat, current } of within) {
      const at = Math.max(0, start - from)
      addText(at)
      done = Math.min(text.length, end - from)
      runs.push({ kind: 'dot', text: text.slice(at, done), cat, dot: 'big', dim: !current })
    }
    addText(text.length)
    return { runs, current: within.some(({ current }) => current) }
  }
}
