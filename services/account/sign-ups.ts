import { createHash } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS } from '@/core/day'
import type { User } from './users'

const digest = (attempt: string) => createHash('sha256').update(attempt).digest('hex')

/**
 * Keeps the password of a sign-up until a code confirms the address. Strangers can sign up with it
 * too, so a password only counts for the client that chose it. Clients identify themselves by
 * `attempt`, a secret.
 */
export function savePendingPassword(
  db: Database,
  email: string,
  attempt: string,
  password: string,
  now: number,
): void {
  db.run('DELETE FROM sign_ups WHERE abs(? - chosen_at) >= ?', [now, DAY_MS])
  db.run('INSERT OR REPLACE INTO sign_ups VALUES (?, ?, ?, ?)', [
    email,
    digest(attempt),
    password,
    now,
  ])
}

/** Gives a new account the password that this client signed up with. */
export function confirmPassword(db: Database, { id, email }: User, attempt: string): void {
  db.run(
    `UPDATE users SET password = (SELECT password FROM sign_ups WHERE email = ? AND client = ?)
     WHERE id = ? AND password IS NULL`,
    [email, digest(attempt), id],
  )
  db.run('DELETE FROM sign_ups WHERE email = ?', [email])
}
