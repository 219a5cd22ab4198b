import type { SystemKeyboard } from './types'

// Browsers don't tell which keyboards there are. On a phone or tablet the user is free to choose
// the Japanese one; at a desk, real keys type romaji.
export const systemKeyboard: SystemKeyboard = {
  hasJapaneseKeyboard: async () => matchMedia('(pointer: coarse)').matches,
  preferJapaneseKeyboard() {},
  openSettings: null,
}
