import type { ServerResponse } from 'node:http'

// Memory budget for request bodies and responses, which stay in memory until the response is sent.
// Those over 1 MB may use only half of it, so that a few of them can't keep others from signing in.
const ROOM = 256 * 1024 * 1024
const LONG = 1_000_000

let taken = 0

/** The memory budget is used up. The client can try again later. */
export class MemoryBudgetExceeded extends Error {}

/**
 * Returns a function that reserves memory for a chunk, and returns whether the budget allows it.
 * The memory is free again when the response is closed.
 */
export function memoryBudgetFor(response: ServerResponse): (bytes: number) => boolean {
  let length = 0
  response.once('close', () => {
    taken -= length
  })
  return bytes => {
    if (response.destroyed) return true
    length += bytes
    taken += bytes
    return taken <= (length > LONG ? ROOM / 2 : ROOM)
  }
}
