import { useSyncExternalStore } from 'react'
import { combineCleanups } from '../combine-cleanups'
import { isAway, onAway, onFront } from './index'

const onEither = (listener: () => void) => combineCleanups(onFront(listener), onAway(listener))

/** Whether the app is in the foreground, as far as the system reports it. */
export const useIsInFront = (): boolean => useSyncExternalStore(onEither, () => !isAway())
