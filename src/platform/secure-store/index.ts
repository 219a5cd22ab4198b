import * as SecureStore from 'expo-secure-store'
import type { SecureStore as Store } from './types'

// Readable while the device is locked, which background work needs, and excluded from backups.
const OPTIONS = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY }

export const secureStore: Store = {
  get: key => SecureStore.getItemAsync(key, OPTIONS),
  set: (key, value) => SecureStore.setItemAsync(key, value, OPTIONS),
  remove: key => SecureStore.deleteItemAsync(key, OPTIONS),
}
