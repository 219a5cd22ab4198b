import type { OneTab } from './types'

export const oneTab: OneTab = {
  claim: async () => {},
  askForIt() {},
  beforeLettingGo() {},
}
