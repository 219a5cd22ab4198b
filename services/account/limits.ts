import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS } from '@/core/day'
import { Refusal } from './refusal'

/** No rate limit covers a longer period. */
const LONGEST_MS = DAY_MS

/** Adds to the count of this name, and returns whether it is within the limit. */
export function countWithin(
  db: Database,
  name: string,
  most: number,
  withinMs: number,
  now: number,
  amount = 1,
): boolean {
  // Also drops counts from the future: the clock was wrong when they were made.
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

/** Rate limit: throws a 429 after `most` attempts within `withinMs`. */
export function countTry(
  db: Database,
  name: string,
  most: number,
  withinMs: number,
  now: number,
): void {
  if (!countWithin(db, name, most, withinMs, now))
    throw new Refusal(429, 'over_request_rate_limit', 'Too many attempts: wait a while')
}

/** Resets the rate limit after a success. */
export function forgetTries(db: Database, name: string): void {
  db.run('DELETE FROM limits WHERE name = ?', [name])
}
