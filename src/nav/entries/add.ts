import type { ScreenGroup } from '../screen-registry'
import { keysFrom, planned } from './shared'

const ADD_KEYS = keysFrom(
  0,
  'close search clip.subscribe move import folder filter chart.0 chart.1 chart.2',
)
const FOUND_KEYS = keysFrom(0, 'close clear subscribe')
const FAILED_KEYS = keysFrom(0, 'close clear again')
const IMPORT_KEYS = keysFrom(0, 'done expand retry anyway')

export const addEntries: ScreenGroup = {
  H50: planned(ADD_KEYS),
  H50a: planned(FOUND_KEYS, { toggle: 3 }),
  H50b: planned(FOUND_KEYS),
  H50c: planned(FOUND_KEYS, { toggle: 3 }),
  H50d: planned(FAILED_KEYS),
  H50e: planned(FOUND_KEYS),
  H50f: planned(keysFrom(0, 'close clear show')),
  H50g: planned(FAILED_KEYS),
  H50h: planned(ADD_KEYS, keysFrom(10, 'filter.close genre.all genre.0 genre.1 genre.2')),
  H51: planned(IMPORT_KEYS),
  H51b: planned(IMPORT_KEYS),
}
