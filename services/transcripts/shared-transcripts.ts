import type { Database } from 'node-sqlite3-wasm'
import { isRecord } from '@/core/is-record'
import { GET_PATH, MAX_REQUEST_BYTES, PUT_PATH, readShared } from '@/transcribe/shared-transcript'
import { answerJson } from '../answer-json'
import type { Route } from '../host'
import { readJson } from '../read-json'

// Transcripts of episodes that anybody can hear, kept for all users of this host. The newest one
// counts: it was made because the one before belonged to another recording.

/** Longer than any key that feeds bring about. */
const MAX_KEY = 4000

export type SharedTranscriptsOptions = { db: Database; isSignedIn(token: string): boolean }

export const sharedTranscripts =
  ({ db, isSignedIn }: SharedTranscriptsOptions): Route =>
  async (request, response, { pathname }) => {
    if (![GET_PATH, PUT_PATH].includes(pathname) || request.method !== 'POST') return false
    const body = await readJson(request, MAX_REQUEST_BYTES)
    const { token, key } = isRecord(body) ? body : {}
    if (typeof token !== 'string' || typeof key !== 'string' || !key || key.length > MAX_KEY)
      return answerJson(response, 400, { error: 'badRequest' })
    if (!isSignedIn(token)) return answerJson(response, 401, { error: 'notSignedIn' })
    if (pathname === GET_PATH) {
      const row = db.get('SELECT lang, vtt, sig FROM transcripts WHERE key = ?', [key])
      return answerJson(response, 200, row ? { found: true, ...row } : { found: false })
    }
    const shared = readShared(body)
    if (!shared) return answerJson(response, 400, { error: 'badRequest' })
    const { lang, vtt, sig } = shared
    db.run('INSERT OR REPLACE INTO transcripts VALUES (?, ?, ?, ?)', [key, lang, vtt, sig])
    return answerJson(response, 200, {})
  }
