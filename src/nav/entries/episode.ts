import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

export const episodeEntries: ScreenGroup = {
  H48: built(
    keysFrom(0, 'back more play points transcript savedBook desc.expand desc.zh'),
    // Saved lines, by the numbers that the page shows.
    keysFrom(13, 'line.086 line.084 line.055'),
  ),
}
