import { isWithin } from '@/core/day'
import { kvGet, kvSet } from '@/core/db/accessors/kv'
import type { Db } from '@/core/db/database'
import { isRecord } from '@/core/is-record'
import { logReason } from '@/core/net/net-error'

const KEY = 'account.codes'
/** How long a sent code is remembered. */
const LASTS_MS = 600_000

/**
 * Remembers when codes were sent, so that going back and forth sends no new one, which would
 * invalidate the first. `code` isn't the code itself, but its purpose and address ("email
 * me@mail.example").
 */
export function createSentCodes(db: Db, now: () => number) {
  /** Not saved: a phone may end the app while the user looks into their mailbox. */
  const sentInThisRun = new Set<string>()

  function all(): Record<string, number> {
    const stored = readStored()
    const fresh = Object.entries(isRecord(stored) ? stored : {}).filter(
      (code): code is [string, number] => isWithin(LASTS_MS, Number(code[1]), now()),
    )
    return Object.fromEntries(fresh)
  }

  function readStored(): unknown {
    try {
      return kvGet(db, KEY)
    } catch {
      return null
    }
  }

  return {
    timeOf: (code: string): number | undefined => all()[code],

    /** The address of the last code. */
    lastAddress: (): string | undefined => Object.keys(all()).at(-1)?.split(' ')[1],

    /** Remembers when a code was sent, or forgets it without `at`. */
    setTime(code: string, at?: number): void {
      sentInThisRun.add(code)
      const { [code]: _, ...others } = all()
      try {
        kvSet(db, KEY, at === undefined ? others : { ...others, [code]: at })
      } catch (error) {
        console.warn('[Tavolin] 验证码发过了没记上：', logReason(error))
      }
    },

    /**
     * Whether an earlier run of the app sent the code. True only once: if the user asks again, they
     * need a new one.
     */
    isFromEarlierRun(code: string): boolean {
      if (sentInThisRun.has(code) || all()[code] === undefined) return false
      sentInThisRun.add(code)
      return true
    },
  }
}
