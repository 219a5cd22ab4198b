import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

const ADD_KEYS = keysFrom(
  0,
  'close search clip.subscribe move import folder filter chart.0 chart.1 chart.2',
)
const FOUND_KEYS = keysFrom(0, 'close clear subscribe')
const FAILED_KEYS = keysFrom(0, 'close clear again')
const IMPORT_KEYS = keysFrom(0, 'done expand retry anyway')

export const addEntries: ScreenGroup = {
  H50: built(ADD_KEYS),
  H50a: built(FOUND_KEYS, { toggle: 3 }),
  H50b: built(FOUND_KEYS),
  H50c: built(FOUND_KEYS, { toggle: 3 }),
  H50d: built(FAILED_KEYS),
  H50e: built(FOUND_KEYS),
  H50f: built(keysFrom(0, 'close clear show')),
  H50g: built(FAILED_KEYS),
  H50h: built(ADD_KEYS, keysFrom(10, 'filter.close genre.all genre.0 genre.1 genre.2')),
  H51: built(IMPORT_KEYS),
  H51b: built(IMPORT_KEYS),
}
