import { pause } from './pause'

/**
 * Runs low-priority work in time slices: after each `busyMs`, it yields to the event loop. Returns
 * the results of all steps.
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
