import { requireOptionalNativeModule } from 'expo'
import { AppRegistry } from 'react-native'
import type { StayAwake } from './types'

// Android runs no timers for an app in the background, unless a task without a screen runs, too.
// This one does nothing, and ends by itself: what hangs can't drain the battery.

const TASK_MS = 3 * 60_000
const ANEW_AFTER_MS = 60_000

const native = requireOptionalNativeModule<{ stay(ms: number): void }>('Awake')

AppRegistry.registerHeadlessTask('Awake', () => () => new Promise(() => {}))

let askedAt = Number.NEGATIVE_INFINITY

export const stayAwake: StayAwake = () => {
  const now = performance.now()
  if (now - askedAt < ANEW_AFTER_MS) return
  askedAt = now
  native?.stay(TASK_MS)
}
