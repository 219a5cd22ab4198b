import { hash } from 'node:crypto'
import type { Database } from 'node-sqlite3-wasm'
import { DAY_MS } from '@/core/day'
import { ApiError } from './api-error'
import { type CodeMailRequest, type CodeOptions, mailCode } from './codes'
import { checkNewPassword, hashPassword } from './passwords'
import { type User, userByEmail } from './users'

/**
 * Signs up with a password, which counts once a code has confirmed the address. `signUpSecret`
 * identifies the client that chose it.
 */
export async function signUp(
  options: CodeOptions,
  request: CodeMailRequest,
  password: unknown,
  signUpSecret: string,
) {
  const { db, now } = options
  const { email, client } = request
  checkNewPassword(password)
  // An empty list is how the hosted account service says that the address already has an account.
  if (userByEmail(db, email)) return { email, identities: [] }
  // Apps built before 2027 send no secret. They show this message to the user.
  if (signUpSecret === '')
    throw new ApiError(400, 'app_outdated', '这是旧版本，请重新打开应用再注册')
  const passwordHash = await hashPassword(client.network, password)
  savePendingPassword(db, email, signUpSecret, passwordHash, now())
  await mailCode(options, request)
  return { email, identities: [{ provider: 'email' }] }
}

/**
 * Keeps the password of a sign-up until a code confirms the address. Strangers can sign up with it
 * too, so a password only counts for the client that chose it.
 */
function savePendingPassword(
  db: Database,
  email: string,
  signUpSecret: string,
  password: string,
  now: number,
): void {
  db.run('DELETE FROM sign_ups WHERE abs(? - chosen_at) >= ?', [now, DAY_MS])
  db.run('INSERT OR REPLACE INTO sign_ups VALUES (?, ?, ?, ?)', [
    email,
    hash('sha256', signUpSecret),
    password,
    now,
  ])
}

/** Gives a new account the password that this client signed up with. */
export function confirmPassword(db: Database, { id, email }: User, signUpSecret: string): void {
  db.run(
    `UPDATE users SET password = (SELECT password FROM sign_ups WHERE email = ? AND client = ?)
     WHERE id = ? AND password IS NULL`,
    [email, hash('sha256', signUpSecret), id],
  )
  db.run('DELETE FROM sign_ups WHERE email = ?', [email])
}
