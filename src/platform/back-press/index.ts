import { BackHandler, DeviceEventEmitter } from 'react-native'
import type { BackPress } from './types'

export const backPress: BackPress = {
  listen(listener) {
    // A function of its own each time, because BackHandler takes the same one only once.
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => listener())
    return () => subscription.remove()
  },
  pressedInModal() {
    // What React Native itself sends for a press outside of modals.
    DeviceEventEmitter.emit('hardwareBackPress')
  },
}
