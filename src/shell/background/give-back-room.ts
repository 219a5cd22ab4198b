import { DAY_MS } from '@/core/day'
import { dropBrowsed } from '@/core/db/accessors/sources'
import { db, giveBackRoom } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { playQueue } from '@/playback/queue/play-queue'
import { useRoutine } from '../use-routine'

/** By then the start with all that follows it is over. */
const AFTER_MS = 30_000
/** Who looks at a show again after so long has it fetched anew. */
const LOOKED_AT_MS = 30 * DAY_MS

/**
 * Keeps the database no larger than what the user has in it, also after large subscriptions end, and
 * however many shows were looked at.
 */
export const useGiveBackRoom = () => useRoutine(startGivingBack)

function startGivingBack(): () => void {
  const timer = setTimeout(async () => {
    try {
      const { now, next, played } = playQueue.get()
      const queued = [...next, ...played, ...(now ? [now] : [])].map(({ key }) => key)
      dropBrowsed(db, Date.now() - LOOKED_AT_MS, queued)
      await giveBackRoom()
    } catch (error) {
      console.warn('[Tavolin] 数据库没压实：', logReason(error))
    }
  }, AFTER_MS)
  return () => clearTimeout(timer)
}
