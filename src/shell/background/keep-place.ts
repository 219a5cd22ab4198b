import { syncBeforeRest } from '@/account/account'
import { onAway } from '@/platform/app-state'
import { savePlaceNow } from '@/playback/core/playback'
import { useRoutine } from '../use-routine'

/**
 * Who leaves while something plays finds the place again, also when the app is ended meanwhile, and
 * on another device.
 */
export const useKeepPlace = (enabled: boolean) => useRoutine(enabled, startKeeping)

const startKeeping = () =>
  onAway(() => {
    savePlaceNow()
    syncBeforeRest()
  })
