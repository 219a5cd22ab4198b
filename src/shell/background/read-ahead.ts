import { onOwnerChange } from '@/account/account'
import { itemCount } from '@/core/db/accessors/items'
import { listSubscribed } from '@/core/db/accessors/sources'
import { db } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { pause } from '@/platform/pause'
import { soon, useRoutine } from '../use-routine'

/** The first screen comes first. */
const AFTER_MS = 1500
/** In which the interface can draw between two sources. */
const BREATH_MS = 16

/** From the start on, for whoever opens another screen soon. */
export const useReadAhead = () => useRoutine(startReading)

const startReading = () => soon(() => void readAhead())

let reading: Promise<void> | undefined

/**
 * Lists, figures and searches over all items go through their index. In a large library the first
 * to do so would stop the app for a second. So it is read before, source by source, and the
 * database then has it at hand.
 */
export function readAhead(): Promise<void> {
  reading ??= readIndex().catch(error =>
    console.warn('[Tavolin] 没提前读好订阅的目录：', logReason(error)),
  )
  return reading
}

// The next user's library is as unread as the last one's was.
onOwnerChange(() => {
  reading = undefined
  void readAhead()
})

async function readIndex(): Promise<void> {
  await pause(AFTER_MS)
  for (const { key } of listSubscribed(db)) {
    itemCount(db, key)
    await pause(BREATH_MS)
  }
}
