import { requireNativeModule } from 'expo'
import type { Memory } from './types'

type Native = {
  footprint(): number
  simulateWarning(): Promise<void>
  addListener(event: 'onWarning', listener: () => void): { remove(): void }
}

// React Native's own memory warning exists only on iOS.
const native = requireNativeModule<Native>('Memory')

export const memory: Memory = {
  footprint: () => native.footprint(),
  onWarning(listener) {
    const subscription = native.addListener('onWarning', listener)
    return () => subscription.remove()
  },
  async simulateWarning() {
    await native.simulateWarning()
    return true
  },
}
