import { pause } from './pause'

/** So long it may keep the script busy at a time. */
const BUSY_MS = 5

/**
 * Does work that nobody waits for, and between its steps lets everything else have its turn. Gives
 * what they gave.
 */
export async function inSteps<T>(steps: Iterable<T>): Promise<T[]> {
  const results: T[] = []
  let busySince = performance.now()
  for (const result of steps) {
    results.push(result)
    if (performance.now() - busySince < BUSY_MS) continue
    await pause()
    busySince = performance.now()
  }
  return results
}
