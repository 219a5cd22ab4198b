import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom, numbered } from './shared'

const TOP = 'back appearance transcript'
const TRANSPORT = 'replay prev play next collect'
const OTHERS = `others.all ${numbered('other', 3)}`

const READY_KEYS = {
  ...keysFrom(0, `${TOP} points style.help point.collapse known.help known report`),
  ...keysFrom(9, `${TRANSPORT} autoPause repeat repeatCount speed mask modes`),
}

export const youtubeEntries: ScreenGroup = {
  H55: built(READY_KEYS),
  H55b: built(READY_KEYS),
  H23b: built(
    keysFrom(0, `collapse search transcript ${numbered('line', 9)} replay prev play next save`),
  ),
  H59: built(keysFrom(0, `${TOP} subs.help ${TRANSPORT}`)),
  H60: built(keysFrom(0, `${TOP} ${OTHERS} ${TRANSPORT}`)),
  H61: built(keysFrom(0, `${TOP} openYoutube ${OTHERS}`)),
}
