import type { ScreenGroup } from '../screen-registry'
import { keysFrom, planned } from './shared'

const CARD_KEYS = keysFrom(0, 'close edit paper ink more qrHelp qr save share')
const WRITE_KEYS = keysFrom(0, 'close next paste help')

export const cardEntries: ScreenGroup = {
  H44: planned(CARD_KEYS),
  H45: planned(CARD_KEYS),
  H47: planned(CARD_KEYS),
  H46: planned(WRITE_KEYS, keysFrom(4, 'proverb own work')),
  H46b: planned(WRITE_KEYS),
  H46c: planned(WRITE_KEYS),
}
