import type { Db } from '@/core/db/database'
import { deviceId } from '../devices'
import { ServiceError } from '../service'
import { recall, type SyncMemory } from './state'

// Each device has a row of its own in the account, which nobody else writes. It writes it anew after
// whatever it takes from there or sends there, and only then notes what it took or sent. So when the
// row is gone, or older than the device remembers, the account has gone back to an earlier state, as
// when a copy of its database was put back. The numbers of the changes can't tell that: soon they
// are higher than before.

const KIND = 'device'

type Mark = SyncMemory['mark']
type Numbered = { rev: number }

type AccountItems = {
  find(query: string): Promise<Mark[]>
  /** Gives nothing where the row is another one than that of `seenAt`. */
  replace(row: object & { kind: string; key: string }, seenAt: number): Promise<Mark[]>
}

export const isMark = ({ kind }: { kind: string }): boolean => kind === KIND

export function createMark(db: Db, items: AccountItems) {
  /** When the mark in the account was written; 0 where there is none. */
  let thereSince = 0
  return {
    /** Whether the account has lost something that this device has sent or taken. */
    async hasGoneBack(): Promise<boolean> {
      // Another sync, which was given up, may leave one while this one asks.
      const mark = recall(db, 'mark')
      const [there] = await items.find(`kind=eq.${KIND}&key=eq.${deviceId(db)}`)
      thereSince = there?.at ?? 0
      return thereSince < (mark?.at ?? 0)
    },
    /** A mark that lies after all these rows of the account, to be remembered together with them. */
    async after(rows: readonly Numbered[], now: number): Promise<Mark> {
      const last = Math.max(0, ...rows.map(({ rev }) => rev))
      const mark = recall(db, 'mark')
      if (mark && mark.rev > last) return mark
      const at = Math.max(now, thereSince + 1)
      const row = { kind: KIND, key: deviceId(db), value: true, updated_at: at }
      const [left] = await items.replace(row, thereSince)
      // The account has gone back since it gave or took the rows.
      if (!left || left.rev <= last) throw new ServiceError('unavailable', 409)
      thereSince = at
      return { at, rev: left.rev }
    },
  }
}
