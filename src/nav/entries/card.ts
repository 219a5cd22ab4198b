import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

const CARD_KEYS = keysFrom(0, 'close edit paper ink more qrHelp qr save share')
const WRITE_KEYS = keysFrom(0, 'close next paste help')

export const cardEntries: ScreenGroup = {
  H44: built(CARD_KEYS),
  H45: built(CARD_KEYS),
  H47: built(CARD_KEYS),
  H46: built(WRITE_KEYS, keysFrom(4, 'proverb own work')),
  H46b: built(WRITE_KEYS),
  H46c: built(WRITE_KEYS),
}
