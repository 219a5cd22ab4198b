import type { CopyPart, FetchCopy } from './types'

/** A copy of a stream that is being downloaded. */
export type CopyDownload = {
  /** What has arrived so far. Null until the stream turns out to have inexact seeking. */
  part: CopyPart | null
  /** Resolves when more has arrived, or when no more will. */
  more: Promise<void>
  whole: Promise<string | null>
  /** Tells the download that a seek is waiting for it. */
  need(): void
  stop(): void
}

export function startCopyDownload(fetchCopy: FetchCopy): CopyDownload {
  const controller = new AbortController()
  let need = () => {}
  const needed = new Promise<void>(resolve => {
    need = resolve
  })
  let notifyMore = () => {}
  const nextMore = () =>
    new Promise<void>(resolve => {
      notifyMore = resolve
    })
  const onGrown = (part: CopyPart) => {
    const notify = notifyMore
    Object.assign(download, { part, more: nextMore() })
    notify()
  }
  const download: CopyDownload = {
    part: null,
    more: nextMore(),
    whole: fetchCopy(controller.signal, needed, onGrown),
    need,
    stop() {
      controller.abort()
      notifyMore()
    },
  }
  return download
}

/**
 * Playback from an unfinished copy starts once it extends so far past the position that the rest
 * should arrive in time. The maximum limits the wait on a slow connection, where playback may then
 * have to wait again.
 */
const MIN_AHEAD_MS = 2000
const MAX_AHEAD_MS = 30_000

export const canPlayFrom = ({ lengthMs, restMs }: CopyPart, ms: number): boolean =>
  lengthMs - ms >= Math.min(Math.max(restMs, MIN_AHEAD_MS), MAX_AHEAD_MS)

export const reaches = ({ lengthMs }: CopyPart, ms: number): boolean =>
  lengthMs - ms >= MIN_AHEAD_MS
