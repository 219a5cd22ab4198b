import { useSyncExternalStore } from 'react'
import { together } from '../together'
import { isAway, onAway, onFront } from './index'

const onEither = (listener: () => void) => together(onFront(listener), onAway(listener))

/** Whether the user has the app in front of them, as far as can be told. */
export const useIsInFront = (): boolean => useSyncExternalStore(onEither, () => !isAway())
