import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom, numbered } from './shared'

export const subsEntries: ScreenGroup = {
  H49: built(keysFrom(0, `add ${numbered('row', 6)} local`)),
  H57: built(keysFrom(0, `add login ${numbered('row', 6)} local`)),
}
