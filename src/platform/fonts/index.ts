import type { Fonts } from './types'

export const fonts: Fonts = {
  // Android finds the faces by the names of their files, which are built into the app.
  register() {},
  fetchFirst() {},
  registerNames() {},
  onceArrived: callback => callback(),
}
