import { requireOptionalNativeModule } from 'expo'
import type { Headphones } from './types'

type Native = { addListener(event: 'onUnplugged', listener: () => void): void }

// expo-audio and expo-video play on, so the app has a module of its own, in modules/headphones.
const native = requireOptionalNativeModule<Native>('Headphones')

export const headphones: Headphones = {
  onUnplugged(listener) {
    native?.addListener('onUnplugged', listener)
  },
}
