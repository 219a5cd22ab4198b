import { giveBackRoom } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { liveNow } from '@/core/state/frozen'
import { useRoutine } from '../use-routine'

/** By then the start with all that follows it is over. */
const AFTER_MS = 30_000

/** Keeps the database no larger than what the user has in it, also after large subscriptions end. */
export const useGiveBackRoom = () => useRoutine(startGivingBack)

function startGivingBack(): () => void {
  const timer = setTimeout(async () => {
    if (!liveNow()) return
    try {
      await giveBackRoom()
    } catch (error) {
      console.warn('[Tavolin] 数据库没压实：', logReason(error))
    }
  }, AFTER_MS)
  return () => clearTimeout(timer)
}
