import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

const TOP = 'back sync apple google microsoft email'

export const loginEntries: ScreenGroup = {
  H39: built(keysFrom(0, `${TOP} send toPassword privacy terms`)),
  H39b: built(keysFrom(0, `${TOP} forgot password signIn toCode privacy terms`)),
  H40: built(keysFrom(0, 'back code confirm changeEmail help')),
}
