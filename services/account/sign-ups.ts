import { createHash } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS } from '@/core/day'
import type { User } from './users'

const digest = (signUpSecret: string) => createHash('sha256').update(signUpSecret).digest('hex')

/**
 * Keeps the password of a sign-up until a code confirms the address. Strangers can sign up with it
 * too, so a password only counts for the client that chose it. Clients identify themselves by
 * `signUpSecret`.
 */
export function savePendingPassword(
  db: Database,
  email: string,
  signUpSecret: string,
  password: string,
  now: number,
): void {
  db.run('DELETE FROM sign_ups WHERE abs(? - chosen_at) >= ?', [now, DAY_MS])
  db.run('INSERT OR REPLACE INTO sign_ups VALUES (?, ?, ?, ?)', [
    email,
    digest(signUpSecret),
    password,
    now,
  ])
}

/** Gives a new account the password that this client signed up with. */
export function confirmPassword(db: Database, { id, email }: User, signUpSecret: string): void {
  db.run(
    `UPDATE users SET password = (SELECT password FROM sign_ups WHERE email = ? AND client = ?)
     WHERE id = ? AND password IS NULL`,
    [email, digest(signUpSecret), id],
  )
  db.run('DELETE FROM sign_ups WHERE email = ?', [email])
}
