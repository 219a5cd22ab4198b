import { getStringAsync, setStringAsync } from 'expo-clipboard'
import type { Clipboard } from './types'

export const clipboard: Clipboard = {
  read: () => getStringAsync().catch(() => null),
  write: text => setStringAsync(text).catch(() => false),
}
