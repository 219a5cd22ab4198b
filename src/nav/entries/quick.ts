import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom, numbered } from './shared'

const DOCK = 'replay prev play next save auto speed mask'

const CARD_KEYS = keysFrom(
  0,
  `collapse pick progress word ${numbered('chip', 4)} known explain ${DOCK}`,
)
/** A point that occurs on one line only needs no list of lines. */
const ONE_LINE_KEYS = keysFrom(0, `collapse pick word known explain ${DOCK}`)

export const quickEntries: ScreenGroup = {
  H28: built(CARD_KEYS),
  H28b: built(ONE_LINE_KEYS),
  H28c: built(ONE_LINE_KEYS),
  H29: built(CARD_KEYS, keysFrom(18, `list.scrim list.close ${numbered('row', 18)}`)),
  H30: built(keysFrom(0, 'collapse pick help listen again resume')),
}
