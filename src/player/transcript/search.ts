import { useMemo, useState } from 'react'
import { searchPattern } from '@/core/search-pattern'
import { createStore } from '@/core/state/create-store'
import { markFound } from '@/ui/transcript/found'
import type { TranscriptLineRow } from './lines'

// Finds a text in the lines of a transcript. Hits are places in the list of rows.

/** Asks the transcript that opens next to begin with its search. */
export const useFindOnOpen = createStore<{ on: boolean }>('player.findOnOpen', () => ({
  on: false,
}))

export type TranscriptSearch = {
  open: boolean
  query: string
  /** How many lines have the text. */
  total: number
  /** Which of them is in focus, from 1; 0 when there are none. */
  at: number
  /** The rows, with the found text marked. */
  lines: readonly TranscriptLineRow[]
  /** The row to scroll to; `n` tells a new wish for the same row. */
  seek: { at: number; n: number } | null
  show(): void
  close(): void
  setQuery(query: string): void
  next(): void
  prev(): void
}

export function findHits(lines: readonly TranscriptLineRow[], query: string): number[] {
  if (!query.trim()) return []
  const wanted = searchPattern(query)
  return lines.flatMap(({ cue }, place) =>
    wanted.test(cue.kanjiLine ?? '') || wanted.test(cue.text) ? [place] : [],
  )
}

/** The hit to begin with: the first from the current row on, or else the first of all. */
export const firstHitFrom = (hits: readonly number[], current: number | null): number =>
  Math.max(
    0,
    hits.findIndex(place => place >= (current ?? 0)),
  )

/** From the last hit on to the first, and back. */
export const stepHit = (at: number, total: number, step: 1 | -1): number =>
  total === 0 ? 0 : (at + step + total) % total

export function decorateHits(
  lines: readonly TranscriptLineRow[],
  query: string,
  hits: readonly number[],
  focus: number,
): TranscriptLineRow[] {
  const wanted = searchPattern(query)
  const decorated = [...lines]
  for (const [i, place] of hits.entries()) {
    const line = lines[place]!
    const { kanjiLine } = line.cue
    decorated[place] = {
      ...line,
      hit: i === focus ? 'focus' : 'hit',
      ...(kanjiLine && wanted.test(kanjiLine)
        ? { kanjiRuns: markFound(kanjiLine, wanted) }
        : { runs: markFound(line.cue.text, wanted) }),
    }
  }
  return decorated
}

type State = { open: boolean; query: string; pos: number; n: number }

export function useTranscriptSearch(
  lines: readonly TranscriptLineRow[],
  current: number | null,
  opensAtStart = false,
): TranscriptSearch {
  const [state, setState] = useState<State>({ open: opensAtStart, query: '', pos: 0, n: 0 })
  const { open, query, pos, n } = state
  const hits = useMemo(() => (open ? findHits(lines, query) : []), [lines, open, query])
  const total = hits.length
  const focus = pos < total ? pos : 0
  const decorated = useMemo(
    () => (hits.length > 0 ? decorateHits(lines, query, hits, focus) : lines),
    [lines, query, hits, focus],
  )
  const place = hits[focus]
  const seek = useMemo(() => (place === undefined ? null : { at: place, n }), [place, n])

  const step = (by: 1 | -1) => () =>
    setState(last => ({ ...last, pos: stepHit(focus, total, by), n: last.n + 1 }))
  return {
    open,
    query,
    total,
    at: total > 0 ? focus + 1 : 0,
    lines: decorated,
    seek,
    show: () => setState(last => ({ ...last, open: true })),
    close: () => setState(last => ({ ...last, open: false, query: '', pos: 0 })),
    setQuery(text) {
      const first = firstHitFrom(findHits(lines, text), current)
      setState(last => ({ ...last, query: text, pos: first, n: last.n + 1 }))
    },
    next: step(1),
    prev: step(-1),
  }
}
