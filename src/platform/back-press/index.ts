import { BackHandler, DeviceEventEmitter } from 'react-native'
import type { BackPress } from './types'

const listen: BackPress['listen'] = listener => {
  // A function of its own each time, because BackHandler takes the same one only once.
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => listener())
  return () => subscription.remove()
}

export const backPress: BackPress = {
  listen,
  // What lies on the page is drawn later, and so asked first.
  listenForPage: listen,
  pressedInModal() {
    // What React Native itself sends for a press outside of modals.
    DeviceEventEmitter.emit('hardwareBackPress')
  },
}
