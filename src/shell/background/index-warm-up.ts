import { onOwnerChange } from '@/account/account'
import { itemCount } from '@/core/db/accessors/items'
import { listSubscribed } from '@/core/db/accessors/sources'
import { db } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { sleep } from '@/platform/sleep'
import { runSoon, useRoutine } from '../use-routine'

/** Leaves the first screen time to render. */
const DELAY_MS = 1500
/** Lets the interface render between two sources. */
const YIELD_MS = 16

/** Starts at launch, because the user may soon open a screen that needs the index. */
export const useIndexWarmUp = () => useRoutine(startWarmUp)

const startWarmUp = () => runSoon(() => void warmUpIndex())

let warmUp: Promise<void> | undefined

/**
 * Reads the index of all items into SQLite's cache, one source at a time. Lists, statistics and
 * searches need the whole index. In a large library, the first of them would otherwise block the
 * app for a second.
 */
export function warmUpIndex(): Promise<void> {
  warmUp ??= readIndex().catch(error =>
    console.warn('[Tavolin] 没提前读好订阅的目录：', logReason(error)),
  )
  return warmUp
}

// The next user's library isn't cached yet.
onOwnerChange(() => {
  warmUp = undefined
  void warmUpIndex()
})

async function readIndex(): Promise<void> {
  await sleep(DELAY_MS)
  for (const { key } of listSubscribed(db)) {
    itemCount(db, key)
    await sleep(YIELD_MS)
  }
}
