import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS } from '@/core/day'
import { Refusal } from './refusal'

/** No count is kept for longer. */
const LONGEST_MS = DAY_MS

/** Adds to what is counted under this name, and tells whether it is within the limit. */
export function countWithin(
  db: Database,
  name: string,
  most: number,
  withinMs: number,
  now: number,
  amount = 1,
): boolean {
  // What lies ahead was counted by a clock that has been set back since.
  db.run('DELETE FROM limits WHERE since <= ? OR since > ? OR (name = ? AND since <= ?)', [
    now - LONGEST_MS,
    now,
    name,
    now - withinMs,
  ])
  const row = db.get(
    `INSERT INTO limits VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET count = count + excluded.count
     RETURNING count`,
    [name, amount, now],
  )
  return Number(row?.count) <= most
}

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
  if (!countWithin(db, name, most, withinMs, now))
    throw new Refusal(429, 'over_request_rate_limit', 'Too many tries: wait a while')
}

/** After a success the tries before it count no more. */
export function forgetTries(db: Database, name: string): void {
  db.run('DELETE FROM limits WHERE name = ?', [name])
}
