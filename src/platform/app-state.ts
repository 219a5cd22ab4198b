import { AppState, type AppStateStatus } from 'react-native'

const on = (wanted: AppStateStatus) => (listener: () => void) => {
  const subscription = AppState.addEventListener('change', state => {
    if (state === wanted) listener()
  })
  return () => subscription.remove()
}

/** Calls back each time the app comes to the front. Returns the way to stop. */
export const onFront = on('active')

/** The same each time it leaves the front, and in a browser before its page is closed or reloaded. */
export const onAway = on('background')
