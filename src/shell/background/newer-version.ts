import { ask } from '@/core/ui-lang/ask'
import { newerVersion } from '@/platform/newer-version'
import { restart } from '@/platform/restart'
import { NEWER_VERSION } from '../start/NotFetched'
import { useRoutine } from '../use-routine'

/** Tells who can't get on with an old page why, and leaves it to them when to open the new one. */
export const useNewerVersion = () => useRoutine(watchScripts)

function watchScripts(): () => void {
  // One press can miss several scripts.
  let isAsking = false
  const stopAsking = () => {
    isAsking = false
  }
  return newerVersion.onMissingScript(async () => {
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
