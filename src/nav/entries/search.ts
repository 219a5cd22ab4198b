import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

export const searchEntries: ScreenGroup = {
  H04: built(
    keysFrom(0, 'clear cancel stat match.0 match.1 show.0.add show.1.add'),
    keysFrom(11, 'show.0 show.1 show.2'),
  ),
}
