import { sleep } from '@/platform/sleep'

const SLICE_LINES = 6
const MAX_BUSY_MS = 10

/**
 * Processes the lines of an episode slice by slice. Between slices it yields to the event loop if
 * it has been busy for long, so that taps and audio never wait for a transcript.
 */
export async function mapTimeSliced<Line, Result>(
  lines: readonly Line[],
  work: (slice: Line[], start: number) => Result[] | Promise<Result[]>,
): Promise<Result[]> {
  const results: Result[] = []
  let busySince = performance.now()
  for (let start = 0; start < lines.length; start += SLICE_LINES) {
    if (performance.now() - busySince > MAX_BUSY_MS) {
      await sleep()
      busySince = performance.now()
    }
    results.push(...(await work(lines.slice(start, start + SLICE_LINES), start)))
  }
  return results
}
