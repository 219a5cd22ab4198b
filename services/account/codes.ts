import { createHash, randomInt } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS, isWithin } from '@/core/day'
import type { UiLang } from '@/core/ui-lang/langs'
import { countTry, forgetTries } from './limits'
import { Refusal } from './refusal'

/** What a code lets its reader do. */
export type CodePurpose = 'email' | 'signup' | 'recovery'

/** Whose code it is, and from which network it was asked for or comes back. */
export type CodeRequest = { email: string; purpose: CodePurpose; network: string }

/** Brings a code to whoever reads the mails of the address. What it may promise is waited for. */
export type SendCode = (email: string, code: string, language: UiLang) => unknown

const RESEND_AFTER_MS = 60_000
export const VALID_MS = 3_600_000

// Every wrong digit counts, whichever code it was meant for: by new codes alone nobody gets more
// tries. Each network has its own, so that strangers can't use up those of the owner; whoever has
// not asked for the code himself shares a few. Only a thousand tries together, from many networks
// and with as many mails to the owner, close the address for the rest of the day: else such an
// attack would find the one code in a million before long.
const OWN_MAX = 20
const STRANGERS_MAX = 100
const ALL_MAX = 1000
const WITHIN_MS = DAY_MS

const digest = (email: string, purpose: CodePurpose, code: string) =>
  createHash('sha256').update(`${email} ${purpose} ${code}`).digest('hex')

/** Marks the use of a code by one client, which names itself by a secret of its own. */
export const codeUse = (
  { email, purpose }: CodeRequest,
  code: string,
  attempt: string,
): string | null => (attempt === '' ? null : digest(email, purpose, `${code} ${attempt}`))

/**
 * Makes the network's one valid code for this purpose. Whoever can read the mail gets it; if none
 * could be sent, `takeBack` lets count again what counted before.
 */
export function newCode(
  db: Database,
  { email, purpose, network }: CodeRequest,
  now: number,
): { code: string; takeBack(): void } {
  const last = db.get(
    'SELECT code, sent_at FROM codes WHERE email = ? AND purpose = ? AND network = ?',
    [email, purpose, network],
  ) as { code: string; sent_at: number } | null
  if (last && isWithin(RESEND_AFTER_MS, last.sent_at, now))
    throw new Refusal(429, 'over_email_send_rate_limit', 'A code was sent less than a minute ago')
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const kept = digest(email, purpose, code)
  db.run('DELETE FROM codes WHERE abs(? - sent_at) >= ?', [now, VALID_MS])
  db.run('INSERT OR REPLACE INTO codes VALUES (?, ?, ?, ?, ?)', [
    email,
    purpose,
    network,
    kept,
    now,
  ])
  return {
    code,
    takeBack: () =>
      // Meanwhile it may be gone, with the account or because another code was used.
      db.run(
        `UPDATE codes SET code = ?, sent_at = ?
         WHERE email = ? AND purpose = ? AND network = ? AND code = ?`,
        [last?.code ?? '', last?.sent_at ?? 0, email, purpose, network, kept],
      ),
  }
}

/** The code that counts for this network: the one it asked for itself, else the newest. */
const findCode = (db: Database, { email, purpose, network }: CodeRequest, now: number) =>
  db.get(
    `SELECT * FROM codes WHERE email = ? AND purpose = ? AND sent_at > ?
     ORDER BY network = ? DESC, sent_at DESC LIMIT 1`,
    [email, purpose, now - VALID_MS, network],
  ) as { network: string; code: string } | null

/** Uses up the codes for this purpose. */
export function takeCode(db: Database, request: CodeRequest, code: string, now: number): void {
  const { email, purpose, network } = request
  const tries = `code ${email}`
  const found = findCode(db, request, now)
  countTry(db, `${tries} ${network}`, OWN_MAX, WITHIN_MS, now)
  if (found?.network !== network) countTry(db, `${tries} strangers`, STRANGERS_MAX, WITHIN_MS, now)
  countTry(db, tries, ALL_MAX, WITHIN_MS, now)
  if (found?.code !== digest(email, purpose, code))
    throw new Refusal(403, 'otp_expired', 'The code is wrong or no longer valid')
  db.run('DELETE FROM codes WHERE email = ? AND purpose = ?', [email, purpose])
  forgetTries(db, `${tries} ${network}`)
}
