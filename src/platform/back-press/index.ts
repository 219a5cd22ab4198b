import { BackHandler, DeviceEventEmitter } from 'react-native'
import type { BackPress } from './types'

const listen: BackPress['listen'] = listener => {
  // Wraps the listener, because BackHandler ignores a function that it already has.
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => listener())
  return () => subscription.remove()
}

export const backPress: BackPress = {
  listen,
  // Overlays mount after the page, and BackHandler asks the newest listener first.
  listenForPage: listen,
  pressedInModal() {
    // React Native itself sends this event for a back press outside modals.
    DeviceEventEmitter.emit('hardwareBackPress')
  },
}
