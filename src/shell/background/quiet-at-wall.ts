import { useAccount } from '@/core/gate/account-state'
import { canUseNow } from '@/core/gate/gate'
import { pausePlayback } from '@/playback/core/playback'
import { stopStudy } from '@/player/study/run'
import { useRoutine } from '../use-routine'

/** Once the user has to sign in again, what plays lies behind the wall, and nothing there stops it. */
export const useQuietAtWall = () => useRoutine(watchWall)

export function watchWall(): () => void {
  let couldUse = canUseNow()
  return useAccount.subscribe(() => {
    const canUse = canUseNow()
    if (couldUse && !canUse) {
      // A flow would play its next line by itself.
      stopStudy()
      pausePlayback()
    }
    couldUse = canUse
  })
}
