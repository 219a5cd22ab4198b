import type { IncomingMessage } from 'node:http'

/** What the app sends to its server is short; feeds and files travel on routes of their own. */
const MAX_BYTES = 1_000_000

/** The JSON that a request carries, whatever type it declares. Undefined where there is none. */
export async function readJson(request: IncomingMessage, maxBytes = MAX_BYTES): Promise<unknown> {
  const chunks: Buffer[] = []
  let length = 0
  for await (const chunk of request) {
    length += chunk.length
    if (length > maxBytes) return undefined
    chunks.push(chunk)
  }
  try {
    return JSON.parse(Buffer.concat(chunks).toString())
  } catch {
    return undefined
  }
}
