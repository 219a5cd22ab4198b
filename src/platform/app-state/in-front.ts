import { useSyncExternalStore } from 'react'
import { together } from '../together'
import { isAway, onAway, onFront } from './index'

const onEither = (listener: () => void) => together(onFront(listener), onAway(listener))

/** Whether the app is in the foreground, as far as the system reports it. */
export const useIsInFront = (): boolean => useSyncExternalStore(onEither, () => !isAway())
