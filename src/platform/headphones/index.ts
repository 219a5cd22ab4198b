import { requireOptionalNativeModule } from 'expo'
import type { Headphones } from './types'

type Native = { addListener(event: 'onUnplugged', listener: () => void): { remove(): void } }

// expo-audio and expo-video keep playing when headphones are unplugged, so modules/phone reports
// it.
const native = requireOptionalNativeModule<Native>('Headphones')

export const headphones: Headphones = {
  onUnplugged(listener) {
    const subscription = native?.addListener('onUnplugged', listener)
    return () => subscription?.remove()
  },
}
