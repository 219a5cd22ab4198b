import { sleep } from './sleep'

/**
 * Runs low-priority work in time slices: after each `busyMs`, it yields to the event loop. Returns
 * the results of all steps.
 */
export async function runTimeSliced<T>(steps: Iterable<T>, busyMs = () => 5): Promise<T[]> {
  const results: T[] = []
  let busySince = performance.now()
  for (const result of steps) {
    results.push(result)
    if (performance.now() - busySince < busyMs()) continue
    await sleep()
    busySince = performance.now()
  }
  return results
}
