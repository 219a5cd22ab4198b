import type { ServerResponse } from 'node:http'

// Memory budget for request bodies and responses, which stay in memory until the response is sent.
// Those over 1 MB may use only half of it, so that a few of them can't keep others from signing in.
const BUDGET_BYTES = 256 * 1024 * 1024
const LARGE_BYTES = 1_000_000

let usedBytes = 0

/** The memory budget is used up. The client can try again later. */
export class MemoryBudgetExceeded extends Error {}

/**
 * Returns a function that reserves memory for a chunk, and returns whether the budget allows it.
 * The memory is free again when the response is closed.
 */
export function memoryBudgetFor(response: ServerResponse): (bytes: number) => boolean {
  let length = 0
  response.once('close', () => {
    usedBytes -= length
  })
  return bytes => {
    if (response.destroyed) return true
    length += bytes
    usedBytes += bytes
    return usedBytes <= (length > LARGE_BYTES ? BUDGET_BYTES / 2 : BUDGET_BYTES)
  }
}
