import { ask } from '@/core/ui-lang/ask'
import { newerVersion } from '@/platform/newer-version'
import { restart } from '@/platform/restart'
import { NEWER_VERSION } from '../start/NotFetched'
import { useRoutine } from '../use-routine'

/** Tells who can't get on with an old page why, and leaves it to them when to open the new one. */
export const useNewerVersion = () => useRoutine(watchParts)

function watchParts(): () => void {
  // One press can miss several parts.
  let isAsking = false
  const stopAsking = () => {
    isAsking = false
  }
  return newerVersion.onMissingPart(async () => {
    if (isAsking) return
    isAsking = true
    if (!(await newerVersion.isThere())) {
      stopAsking()
      return
    }
    ask({
      ...NEWER_VERSION,
      buttons: [
        { text: '先不打开', style: 'cancel', onPress: stopAsking },
        { text: '重新打开', onPress: () => restart() },
      ],
    })
  })
}
