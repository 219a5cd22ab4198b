import { onSettingsSet } from '@/core/settings/settings'
import { cleanShadow } from '@/study/shadow/takes'
import { useRoutine } from '../use-routine'

/** Deletes the user's shadowing recordings after the number of days set in the settings. */
export const useShadowingCleanup = () => useRoutine(startCleaning)

function startCleaning(): () => void {
  cleanShadow()
  return onSettingsSet(patch => {
    if ('shadowKeepDays' in patch) cleanShadow()
  })
}
