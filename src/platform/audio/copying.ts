import type { CopyPart, FetchCopy } from './types'

/** The copy of a stream, on its way. */
export type Copying = {
  /** What there is of it. Null until the stream is known to be uneven. */
  part: CopyPart | null
  /** Resolves when there is more, or will be no more. */
  more: Promise<void>
  whole: Promise<string | null>
  /** Somebody waits for a place in it. */
  need(): void
  stop(): void
}

export function beginCopy(fetchCopy: FetchCopy): Copying {
  const cut = new AbortController()
  let need = () => {}
  const needed = new Promise<void>(resolve => {
    need = resolve
  })
  let tellMore = () => {}
  const nextMore = () =>
    new Promise<void>(resolve => {
      tellMore = resolve
    })
  const grown = (part: CopyPart) => {
    const tell = tellMore
    Object.assign(copying, { part, more: nextMore() })
    tell()
  }
  const copying: Copying = {
    part: null,
    more: nextMore(),
    whole: fetchCopy(cut.signal, needed, grown),
    need,
    stop() {
      cut.abort()
      tellMore()
    },
  }
  return copying
}

/**
 * An unfinished copy is played once it reaches so far behind the place that the rest will be there
 * in time; on a line too slow for that, playback may have to wait once more.
 */
const MIN_AHEAD_MS = 2000
const MAX_AHEAD_MS = 30_000

export const canPlayFrom = ({ lengthMs, restMs }: CopyPart, ms: number): boolean =>
  lengthMs - ms >= Math.min(Math.max(restMs, MIN_AHEAD_MS), MAX_AHEAD_MS)

export const reaches = ({ lengthMs }: CopyPart, ms: number): boolean =>
  lengthMs - ms >= MIN_AHEAD_MS
