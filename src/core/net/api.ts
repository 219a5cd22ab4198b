import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import type { HttpFetch } from '@/platform/http/types'

/**
 * The app's own server, without a slash at the end. A phone build names it in
 * EXPO_PUBLIC_API_URL; in the browser it is the host that serves the page, so that the empty
 * text will do.
 */
export const API_URL = (process.env.EXPO_PUBLIC_API_URL ?? '').replace(/\/+$/, '')

/** Whether no one on the way to the server can read a token, or there is no way. */
export const mayHaveTokens = (server = API_URL): boolean =>
  server === '' || /^(https:|http:\/\/(localhost|127(\.\d+){3}|\[::1\])(:\d+)?(\/|$))/i.test(server)

export const REQUEST_TIMEOUT_MS = 10_000

export type ApiReply = {
  /** Error statuses are replies too. */
  status: number
  /** Absent when the reply held no JSON. */
  body?: unknown
}

/** Sends JSON to a path of the app's server. Null when no reply came. */
export async function postJson(
  fetch: HttpFetch,
  path: string,
  body: unknown,
  timeoutMs = REQUEST_TIMEOUT_MS,
): Promise<ApiReply | null> {
  try {
    const reply = await fetch(API_URL + path, {
      method: 'POST',
      headers: { 'Content-Type': 'text/plain;charset=UTF-8' },
      body: JSON.stringify(body),
      timeoutMs,
    })
    return { status: reply.status, body: parseJson(await reply.text()) }
  } catch {
    return null
  }
}

/** The error code in a reply's body, or the empty text. */
export const errorOf = (body: unknown): string =>
  isRecord(body) && typeof body.error === 'string' ? body.error : ''
