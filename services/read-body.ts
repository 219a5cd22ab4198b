import type { IncomingMessage, ServerResponse } from 'node:http'
import { NoRoom, roomFor } from './room'

/** The request's body in pieces, or null where it is longer than allowed. */
export async function readBody(
  request: IncomingMessage,
  response: ServerResponse,
  maxBytes: number,
): Promise<Buffer[] | null> {
  const hasRoom = roomFor(response)
  const chunks: Buffer[] = []
  let length = 0
  let isCrowded = false
  // Without this option the connection would break before it has brought the refusal.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    if (response.destroyed) break
    length += chunk.length
    chunks.push(chunk)
    isCrowded = !hasRoom(chunk.length)
    if (isCrowded || length > maxBytes) break
  }
  // What is still on its way is let through unread.
  request.resume()
  if (length > maxBytes) return null
  if (isCrowded) throw new NoRoom()
  return chunks
}
