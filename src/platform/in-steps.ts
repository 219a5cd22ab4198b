import { pause } from './pause'

/**
 * Does work that nobody waits for, and between its steps lets everything else have its turn. Gives
 * what they gave. `busyMs` tells how long it may keep the script busy at a time.
 */
export async function inSteps<T>(steps: Iterable<T>, busyMs = () => 5): Promise<T[]> {
  const results: T[] = []
  let busySince = performance.now()
  for (const result of steps) {
    results.push(result)
    if (performance.now() - busySince < busyMs()) continue
    await pause()
    busySince = performance.now()
  }
  return results
}
