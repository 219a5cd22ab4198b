import type { IncomingMessage, ServerResponse } from 'node:http'
import { MemoryBudgetExceeded, memoryBudgetFor } from './memory-budget'

/** Returns the request's body in chunks, or null if it is longer than `maxBytes`. */
export async function readBody(
  request: IncomingMessage,
  response: ServerResponse,
  maxBytes: number,
): Promise<Buffer[] | null> {
  const reserve = memoryBudgetFor(response)
  const chunks: Buffer[] = []
  let length = 0
  let isBudgetExceeded = false
  // By default, leaving the loop would close the connection before the error response is sent.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    if (response.destroyed) break
    length += chunk.length
    chunks.push(chunk)
    isBudgetExceeded = !reserve(chunk.length)
    if (isBudgetExceeded || length > maxBytes) break
  }
  // Discards the rest of the body.
  request.resume()
  if (length > maxBytes) return null
  if (isBudgetExceeded) throw new MemoryBudgetExceeded()
  return chunks
}
