import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

export const onboardingEntries: ScreenGroup = {
  H13: built(keysFrom(0, 'skip level.beginner level.intermediate level.advanced demo')),
}
