import type { IncomingMessage, ServerResponse } from 'node:http'
import { readBody } from './read-body'

/** What the app sends to its server is short; feeds and files travel on routes of their own. */
const MAX_BYTES = 1_000_000

/** Deeper than anything the app sends. A few thousand levels can be read, but not written again. */
const MAX_LEVELS = 100

/**
 * The JSON that a request carries, whatever type it declares: an empty record where it carries
 * nothing, undefined where it can't be read.
 */
export async function readJson(
  request: IncomingMessage,
  response: ServerResponse,
  maxBytes = MAX_BYTES,
): Promise<unknown> {
  const body = await readBody(request, response, maxBytes)
  if (!body) return undefined
  if (body.length === 0) return {}
  try {
    const value: unknown = JSON.parse(Buffer.concat(body).toString())
    return isDeeper(value, MAX_LEVELS) ? undefined : value
  } catch {
    return undefined
  }
}

const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levels === 0 || Object.values(value).some(inner => isDeeper(inner, levels - 1)))
