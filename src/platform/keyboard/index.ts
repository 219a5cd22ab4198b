import type { SystemKeyboard } from './types'

// Android names its keyboards to native code only, and only that can ask for one of them. So the
// user is free to choose, and picks the Japanese one on the keyboard itself.
export const systemKeyboard: SystemKeyboard = {
  hasJapaneseKeyboard: async () => true,
  preferJapaneseKeyboard() {},
}
