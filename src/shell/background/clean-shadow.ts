import { onSettingsSet } from '@/core/settings/settings'
import { cleanShadow } from '@/study/shadow/takes'
import { useRoutine } from '../use-routine'

/** Keeps the user's recordings of lines no longer than they want. */
export const useCleanShadow = () => useRoutine(startCleaning)

function startCleaning(): () => void {
  cleanShadow()
  return onSettingsSet(patch => {
    if ('shadowKeepDays' in patch) cleanShadow()
  })
}
