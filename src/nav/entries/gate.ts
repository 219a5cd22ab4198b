import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

/** The new user's home lies beneath, with the keys that it has there. */
const GATE_KEYS = {
  ...keysFrom(0, 'settings sample move search level rec.0.sub rec.1.sub rec.2.sub'),
  ...keysFrom(12, 'close why apple email google microsoft skip scrim'),
}

export const gateEntries: ScreenGroup = {
  H56: built(GATE_KEYS),
  H56b: built(GATE_KEYS),
}
