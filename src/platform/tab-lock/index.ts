import type { TabLock } from './types'

export const tabLock: TabLock = {
  claim: async () => {},
  requestFromOtherTab() {},
  beforeRelease() {},
}
