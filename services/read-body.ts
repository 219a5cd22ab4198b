import type { IncomingMessage, ServerResponse } from 'node:http'

// What a request brings lies in memory until it is answered. All of it together has this much
// room, and long bodies only half of it: so a few of them can't keep everybody from signing in.
const ROOM = 256 * 1024 * 1024
const LONG = 1_000_000

let taken = 0

/** There is no room left: the request may come again in a while. */
export class NoRoom extends Error {}

/** The request's body in pieces, or null where it is longer than allowed. */
export async function readBody(
  request: IncomingMessage,
  response: ServerResponse,
  maxBytes: number,
): Promise<Buffer[] | null> {
  const chunks: Buffer[] = []
  let length = 0
  let isAnswered = false
  response.once('close', () => {
    isAnswered = true
    taken -= length
  })
  let isCrowded = false
  // Without this option the connection would break before it has brought the refusal.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    if (isAnswered) break
    length += chunk.length
    taken += chunk.length
    chunks.push(chunk)
    isCrowded = taken > (length > LONG ? ROOM / 2 : ROOM)
    if (isCrowded || length > maxBytes) break
  }
  // What is still on its way is let through unread.
  request.resume()
  if (length > maxBytes) return null
  if (isCrowded) throw new NoRoom()
  return chunks
}
