import { AppState } from 'react-native'
import { onAway } from '@/platform/app-state'
import type { Timers } from './types'

// Android runs no timers for an app in the background, even while it plays sound.
export const timers: Timers = {
  running: () => AppState.currentState === 'active',
  onStandstill: onAway,
}
