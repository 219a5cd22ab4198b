import type { ScreenGroup } from '../screen-registry'
import { keysFrom, numbered, planned } from './shared'

export const subsEntries: ScreenGroup = {
  H49: planned(keysFrom(0, `add ${numbered('row', 6)} local`)),
  H57: planned(keysFrom(0, `add login ${numbered('row', 6)} local`)),
}
