import type { Db } from '@/core/db/database'
import { ownersTransaction } from '@/core/gate/data-owner'
import { deviceId } from '../devices'
import { recall, remember } from './state'

// Each device leaves a row of its own in the account, after whatever it has taken from there or
// sent there. Nobody else writes that row. So when it is gone, or older than the device remembers,
// the account has gone back to an earlier state, as when a copy of its database was put back. The
// numbers of the changes can't tell that: soon they are higher than before.

const KIND = 'device'

type Item = { at: number; rev: number }

type AccountItems = {
  find(query: string): Promise<Item[]>
  put(row: object): Promise<Item[]>
}

export const isMark = ({ kind }: { kind: string }): boolean => kind === KIND

const findMark = async (db: Db, items: AccountItems): Promise<Item | undefined> =>
  (await items.find(`kind=eq.${KIND}&key=eq.${deviceId(db)}`))[0]

/** Whether the account has lost something that this device has sent or taken. */
export async function hasGoneBack(db: Db, items: AccountItems): Promise<boolean> {
  const mark = recall(db, 'mark')
  return mark !== null && ((await findMark(db, items))?.at ?? 0) < mark.at
}

/** Notes, together with what was sent, that the mark lies before it. */
export function outdateMark(db: Db): void {
  const mark = recall(db, 'mark')
  if (mark) remember(db, 'mark', { ...mark, rev: -1 })
}

export async function leaveMark(
  db: Db,
  owner: string,
  items: AccountItems,
  now: number,
): Promise<void> {
  const mark = recall(db, 'mark')
  if (mark && mark.rev >= (recall(db, 'cursor') ?? 0)) return
  const before = mark ?? (await findMark(db, items))
  const at = Math.max(now, (before?.at ?? 0) + 1)
  const row = { kind: KIND, key: deviceId(db), value: true, updated_at: at }
  const [left] = await items.put(row)
  if (left) ownersTransaction(db, owner, tx => remember(tx, 'mark', { at, rev: left.rev }))
}
