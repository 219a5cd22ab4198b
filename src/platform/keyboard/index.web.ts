import type { SystemKeyboard } from './types'

// Browsers don't report keyboards. On a phone or tablet, the user is free to choose the Japanese
// one; at a desk, a physical keyboard types romaji.
export const systemKeyboard: SystemKeyboard = {
  hasJapaneseKeyboard: async () => matchMedia('(pointer: coarse)').matches,
  preferJapaneseKeyboard() {},
  openSettings: null,
}
