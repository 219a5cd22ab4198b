import type { Fonts } from './types'

export const fonts: Fonts = {
  // Android finds the fonts by their file names; they are built into the app.
  register() {},
  fetchFirst() {},
  registerNames() {},
  whenLoaded: callback => callback(),
}
