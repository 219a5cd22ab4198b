import type { ServerResponse } from 'node:http'

// What a request brings, and what is answered, lies in memory until the answer is out. All of it
// together has this much room, and long pieces only half of it: so a few of them can't keep
// everybody from signing in.
const ROOM = 256 * 1024 * 1024
const LONG = 1_000_000

let taken = 0

/** There is no room left: the request may come again in a while. */
export class NoRoom extends Error {}

/** Takes room until the answer is out, and tells with each piece whether there is enough. */
export function roomFor(response: ServerResponse): (bytes: number) => boolean {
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
