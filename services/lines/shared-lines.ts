import type { Database } from 'node-sqlite3-wasm'
import { sha256Hex } from '@/core/files/sha256'
import { isRecord } from '@/core/is-record'
import { LOOKUP_PATH, STORE_MAX, STORE_PATH } from '@/translate/shared-paths'
import { answerJson } from '../answer-json'
import { transaction } from '../database/database'
import type { Route } from '../host'
import { readJson } from '../read-json'

// Translated lines of episodes that anybody can hear, kept for all users of this host. Whoever
// translated a line last is believed.

/** A transcript line is never as long. */
const MAX_LENGTH = 2000

type Asked = { token: string; key: string; src: string; to: string }

export type SharedLinesOptions = { db: Database; isSignedIn(token: string): boolean }

export const sharedLines =
  ({ db, isSignedIn }: SharedLinesOptions): Route =>
  async (request, response, { pathname }) => {
    if (![LOOKUP_PATH, STORE_PATH].includes(pathname) || request.method !== 'POST') return false
    const body = await readJson(request)
    const asked = readAsked(body)
    if (!asked) return answerJson(response, 400, { error: 'badRequest' })
    if (!isSignedIn(asked.token)) return answerJson(response, 401, { error: 'notSignedIn' })
    if (pathname === LOOKUP_PATH) return answerJson(response, 200, { lines: linesOf(db, asked) })
    store(db, asked, isRecord(body) && Array.isArray(body.items) ? body.items : [])
    return answerJson(response, 200, {})
  }

function readAsked(body: unknown): Asked | null {
  if (!isRecord(body)) return null
  const { token, key, src, to } = body
  const isWhole = [token, key, src, to].every(text => typeof text === 'string' && text !== '')
  return isWhole ? ({ token, key, src, to } as Asked) : null
}

function linesOf(db: Database, { key, src, to }: Asked) {
  const rows = db.all('SELECT line, text FROM lines WHERE key = ? AND src = ? AND lang = ?', [
    key,
    src,
    to,
  ])
  return Object.fromEntries(rows.map(({ line, text }) => [line, text]))
}

const isShort = (text: unknown): text is string =>
  typeof text === 'string' && text.trim() !== '' && text.length <= MAX_LENGTH

function store(db: Database, { key, src, to }: Asked, items: unknown[]) {
  transaction(db, () => {
    for (const item of items.slice(0, STORE_MAX)) {
      const [line, text] = Array.isArray(item) ? item : []
      if (!isShort(line) || !isShort(text)) continue
      const row = [key, src, to, sha256Hex(line), text]
      db.run('INSERT OR REPLACE INTO lines VALUES (?, ?, ?, ?, ?)', row)
    }
  })
}
