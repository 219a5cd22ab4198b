import { useSyncExternalStore } from 'react'
import { AppState } from 'react-native'
import { onAway, onFront } from './index'

const onEither = (listener: () => void) => {
  const stops = [onFront(listener), onAway(listener)]
  return () => {
    for (const stop of stops) stop()
  }
}

/** Whether the user has the app in front of them, as far as can be told. */
export const useIsInFront = (): boolean =>
  useSyncExternalStore(onEither, () => AppState.currentState !== 'background')
