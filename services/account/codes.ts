import { createHash, randomInt } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { countTry, forgetTries } from './limits'
import { Refusal } from './refusal'

/** What a code lets its reader do. */
export type CodePurpose = 'email' | 'signup' | 'recovery'

const RESEND_AFTER_MS = 60_000
const VALID_MS = 3_600_000

// Every wrong digit counts, whichever code it was meant for: by new codes alone nobody gets more
// tries. Twenty a day reach one of a million codes in about a century.
const WRONG_MAX = 20
const WRONG_WITHIN_MS = 86_400_000

const digest = (email: string, purpose: CodePurpose, code: string) =>
  createHash('sha256').update(`${email} ${purpose} ${code}`).digest('hex')

/** Makes the address's one valid code for this purpose. Whoever can read the mail gets it. */
export function newCode(
  db: Database,
  email: string,
  purpose: CodePurpose,
  password: string | null,
  now: number,
): string {
  const last = db.get('SELECT sent_at FROM codes WHERE email = ? AND purpose = ?', [email, purpose])
  if (last && now - Number(last.sent_at) < RESEND_AFTER_MS)
    throw new Refusal(429, 'over_email_send_rate_limit', 'A code was sent less than a minute ago')
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  db.run('DELETE FROM codes WHERE sent_at <= ?', [now - VALID_MS])
  db.run('INSERT OR REPLACE INTO codes VALUES (?, ?, ?, ?, ?)', [
    email,
    purpose,
    digest(email, purpose, code),
    password,
    now,
  ])
  return code
}

/** A sign-up whose code can still come in, with its password if that will count. */
export function waitingSignUp(db: Database, email: string, now: number) {
  const row = db.get(
    "SELECT password FROM codes WHERE email = ? AND purpose = 'signup' AND sent_at > ?",
    [email, now - VALID_MS],
  )
  return row as { password: string | null } | null
}

/** Uses up the code. Gives the password of the sign-up that it confirms. */
export function takeCode(
  db: Database,
  email: string,
  purpose: CodePurpose,
  code: string,
  now: number,
): { password: string | null } {
  const tries = `code ${email}`
  countTry(db, tries, WRONG_MAX, WRONG_WITHIN_MS, now)
  const row = db.get(
    `DELETE FROM codes WHERE email = ? AND purpose = ? AND code = ? AND sent_at > ?
     RETURNING password`,
    [email, purpose, digest(email, purpose, code), now - VALID_MS],
  )
  if (!row) throw new Refusal(403, 'otp_expired', 'The code is wrong or no longer valid')
  forgetTries(db, tries)
  return { password: row.password === null ? null : String(row.password) }
}
