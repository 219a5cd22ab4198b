import { isWithin } from '@/core/day'
import { kvGet, kvSet } from '@/core/db/accessors/kv'
import type { Db } from '@/core/db/database'
import { isRecord } from '@/core/is-record'
import { logReason } from '@/core/net/net-error'

const KEY = 'account.codes'
/** How long somebody may look for a code. */
const LASTS_MS = 600_000

/**
 * When the last code went out, by its purpose and address: "email me@mail.example". So going back
 * and forth asks for no new one, which would make the first one worthless.
 */
export function createSentCodes(db: Db, now: () => number) {
  /** Those of this run of the app: a phone may end it while somebody looks into the mailbox. */
  const known = new Set<string>()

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

    /** The address to which the last one went. */
    lastAddress: (): string | undefined => Object.keys(all()).at(-1)?.split(' ')[1],

    /** Without a time, it is forgotten. */
    note(code: string, at?: number): void {
      known.add(code)
      const { [code]: _, ...others } = all()
      try {
        kvSet(db, KEY, at === undefined ? others : { ...others, [code]: at })
      } catch (error) {
        console.warn('[Tavolin] 验证码发过了没记上：', logReason(error))
      }
    },

    /** Whether an earlier run of the app has sent it. Says so once: who asks again needs a new one. */
    isFromEarlierRun(code: string): boolean {
      if (known.has(code) || all()[code] === undefined) return false
      known.add(code)
      return true
    },
  }
}
