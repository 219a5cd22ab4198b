import type { Database } from 'node-sqlite3-wasm'
import { isRecord } from '@/core/is-record'
import { transaction } from '../database/database'
import { ApiError } from './api-error'
import { checkNewPassword, hashPassword, verifyPassword } from './passwords'
import { endOtherSessions, isOpen, type Session } from './sessions'
import { userById, userView } from './users'

const MAX_DATA_CHARS = 10_000

/** Changes the user's password, or what the app stores about them. Returns the user. */
export async function changeUser(
  db: Database,
  session: Session,
  { password, data }: Record<string, unknown>,
  network: string,
) {
  const { id } = session.user
  if (password !== undefined) await changePassword(db, session, password, network)
  if (isRecord(data)) mergeData(db, id, data)
  return userView(userById(db, id)!)
}

/** Changes the password, and signs out the user's other devices. */
async function changePassword(db: Database, session: Session, password: unknown, network: string) {
  const { user } = session
  checkNewPassword(password)
  if (user.password && (await verifyPassword(network, password, user.password)))
    throw new ApiError(422, 'same_password')
  const hash = await hashPassword(network, password)
  transaction(db, () => {
    if (!isOpen(db, session)) throw new ApiError(403, 'session_not_found')
    db.run('UPDATE users SET password = ? WHERE id = ?', [hash, user.id])
    endOtherSessions(db, session)
  })
}

function mergeData(db: Database, userId: string, data: Record<string, unknown>) {
  const merged = JSON.stringify({ ...JSON.parse(userById(db, userId)!.data), ...data })
  if (merged.length > MAX_DATA_CHARS) throw new ApiError(422, 'validation_failed', 'Too much data')
  db.run('UPDATE users SET data = ? WHERE id = ?', [merged, userId])
}
