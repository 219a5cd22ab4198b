import { createHash, randomInt } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS, isWithin } from '@/core/day'
import type { UiLang } from '@/core/ui-lang/langs'
import { ApiError } from './api-error'
import { checkRateLimit, resetRateLimit } from './rate-limit'

export type CodePurpose = 'email' | 'signup' | 'recovery'

/** The address, and the network from which the code is requested or entered. */
export type CodeRequest = { email: string; purpose: CodePurpose; network: string }

/** Sends a code to the address. If it returns a promise, that is awaited. */
export type SendCode = (email: string, code: string, language: UiLang) => unknown

const RESEND_AFTER_MS = 60_000
export const CODE_VALID_MS = 3_600_000

// Limits on guessing codes. Every wrong guess counts, whichever code it was meant for, so
// requesting new codes gives no more guesses. Each network has its own count, so that strangers
// can't use up the owner's; networks that haven't requested a code also share one. Only a thousand
// guesses in total, from many networks and with as many mails to the owner, lock the address for
// the rest of the day: without this limit, such an attack would soon succeed.
const OWN_MAX = 20
const STRANGERS_MAX = 100
const ALL_MAX = 1000
const WITHIN_MS = DAY_MS

const digest = (email: string, purpose: CodePurpose, code: string) =>
  createHash('sha256').update(`${email} ${purpose} ${code}`).digest('hex')

/** Identifies the use of a code by one client, which sends a secret of its own as `attempt`. */
export const codeUse = (
  { email, purpose }: CodeRequest,
  code: string,
  attempt: string,
): string | null => (attempt === '' ? null : digest(email, purpose, `${code} ${attempt}`))

/**
 * Creates the network's only valid code for this purpose. If it can't be sent, `undo` makes the
 * previous code valid again.
 */
export function newCode(
  db: Database,
  { email, purpose, network }: CodeRequest,
  now: number,
): { code: string; undo(): void } {
  const last = db.get(
    'SELECT code, sent_at FROM codes WHERE email = ? AND purpose = ? AND network = ?',
    [email, purpose, network],
  ) as { code: string; sent_at: number } | null
  if (last && isWithin(RESEND_AFTER_MS, last.sent_at, now))
    throw new ApiError(429, 'over_email_send_rate_limit', 'A code was sent less than a minute ago')
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const codeDigest = digest(email, purpose, code)
  db.run('DELETE FROM codes WHERE abs(? - sent_at) >= ?', [now, CODE_VALID_MS])
  db.run('INSERT OR REPLACE INTO codes VALUES (?, ?, ?, ?, ?)', [
    email,
    purpose,
    network,
    codeDigest,
    now,
  ])
  return {
    code,
    undo: () =>
      // The new code may be gone, with the account or because another code was used.
      db.run(
        `UPDATE codes SET code = ?, sent_at = ?
         WHERE email = ? AND purpose = ? AND network = ? AND code = ?`,
        [last?.code ?? '', last?.sent_at ?? 0, email, purpose, network, codeDigest],
      ),
  }
}

/** Finds the code that counts for this network: the one it requested itself, or else the newest. */
const findCode = (db: Database, { email, purpose, network }: CodeRequest, now: number) =>
  db.get(
    `SELECT * FROM codes WHERE email = ? AND purpose = ? AND sent_at > ?
     ORDER BY network = ? DESC, sent_at DESC LIMIT 1`,
    [email, purpose, now - CODE_VALID_MS, network],
  ) as { network: string; code: string } | null

/** Checks a code, and deletes all codes for this purpose if it is right. Throws if it isn't. */
export function redeemCode(db: Database, request: CodeRequest, code: string, now: number): void {
  const { email, purpose, network } = request
  const tries = `code ${email}`
  const found = findCode(db, request, now)
  checkRateLimit(db, `${tries} ${network}`, OWN_MAX, WITHIN_MS, now)
  if (found?.network !== network)
    checkRateLimit(db, `${tries} strangers`, STRANGERS_MAX, WITHIN_MS, now)
  checkRateLimit(db, tries, ALL_MAX, WITHIN_MS, now)
  if (found?.code !== digest(email, purpose, code))
    throw new ApiError(403, 'otp_expired', 'The code is wrong or no longer valid')
  db.run('DELETE FROM codes WHERE email = ? AND purpose = ?', [email, purpose])
  resetRateLimit(db, `${tries} ${network}`)
}
