import { syncBeforeRest } from '@/account/account'
import { writeDrafts } from '@/core/drafts'
import { onAway } from '@/platform/app-state'
import { savePlaceNow } from '@/playback/core/playback'
import { useRoutine } from '../use-routine'

/**
 * Who leaves finds what they were typing, also when the app is ended meanwhile, and the place of what
 * plays, on another device too.
 */
export const useKeepPlace = () => useRoutine(startKeeping)

const startKeeping = () =>
  onAway(() => {
    savePlaceNow()
    writeDrafts()
    syncBeforeRest()
  })
