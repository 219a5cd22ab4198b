import type { Database } from 'node-sqlite3-wasm'
import { Refusal } from './refusal'

/** No count is kept for longer. */
const LONGEST_MS = 86_400_000

/**
 * Counts something that could be repeated until it succeeds or does harm, and refuses it when it
 * has come `most` times within `withinMs`.
 */
export function countTry(
  db: Database,
  name: string,
  most: number,
  withinMs: number,
  now: number,
): void {
  db.run('DELETE FROM limits WHERE since <= ? OR (name = ? AND since <= ?)', [
    now - LONGEST_MS,
    name,
    now - withinMs,
  ])
  const row = db.get(
    `INSERT INTO limits VALUES (?, 1, ?) ON CONFLICT DO UPDATE SET count = count + 1
     RETURNING count`,
    [name, now],
  )
  if (Number(row?.count) > most)
    throw new Refusal(429, 'over_request_rate_limit', 'Too many tries: wait a while')
}

/** After a success the tries before it count no more. */
export function forgetTries(db: Database, name: string): void {
  db.run('DELETE FROM limits WHERE name = ?', [name])
}
