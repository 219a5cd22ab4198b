import type { ScreenGroup } from '../screen-registry'
import { LOOKUP_KEYS } from './lookup-keys'
import { appearanceKeys, built, keysFrom, numbered, planned } from './shared'

const TOP = 'collapse appearance transcript'
const TRANSCRIPT_TOP = 'collapse search transcript'
const TRANSPORT = 'replay prev play next save'
const DOCK = `${TRANSPORT} autoPause repeat repeat.count speed mask modes`
const PICKS = 'pick.1 pick.2 pick.3 pick.4 pick.5 pick.6 pick.7 pick.8 pick.9 pick.10 pick.inf'
const SPEEDS = 'speed.0.5 speed.0.75 speed.0.9 speed.1 speed.1.25 speed.1.5 speed.2 speed.2.5'
const LINE_MENU = 'menu.explain menu.save menu.card menu.copy menu.report menu.scrim'

const NO_TRANSCRIPT_KEYS = keysFrom(
  0,
  `${TOP} transcribe.help transcribe.stop speed back15 play forward15 save`,
)
const LOCAL_VIDEO_KEYS = keysFrom(
  0,
  `collapse subs appearance transcript landscape actually.help nowReading ${DOCK}`,
)

export const playerEntries: ScreenGroup = {
  H21: built(keysFrom(0, `${TOP} actually.help nowReading ${DOCK} word.3`)),
  H22: built(keysFrom(0, `${TOP} style.help point.collapse known.help known report ${DOCK}`)),
  H24: built(keysFrom(0, `${TOP} queue.resume style.help report ${DOCK}`)),
  H36: built(keysFrom(0, `${TOP} actually.help nowReading ${PICKS} ${DOCK}`)),
  H37: built(keysFrom(0, `${TOP} actually.help nowReading ${SPEEDS} ${DOCK}`)),
  H38: built(keysFrom(0, `${TOP} masked nowReading ${DOCK}`)),
  H33: built(LOCAL_VIDEO_KEYS),
  H34: built(LOCAL_VIDEO_KEYS, keysFrom(18, 'subs.scrim subs.close subs.change')),
  H07: built(keysFrom(0, `${TOP} actually.help ${Object.values(LOOKUP_KEYS).join(' ')}`)),
  H18: built(keysFrom(0, `${TOP} actually.help`), appearanceKeys),
  H05: built(NO_TRANSCRIPT_KEYS),
  H63: built(NO_TRANSCRIPT_KEYS, keysFrom(10, 'confirm.resume confirm.stop')),
  H63b: built(keysFrom(0, `${TOP} transcribe.resume speed back15 play forward15 save`)),
  H23: built(keysFrom(0, `${TRANSCRIPT_TOP} ${numbered('line', 11)} ${TRANSPORT}`)),
  H17: built(keysFrom(0, `${TRANSCRIPT_TOP} ${numbered('line', 12)} ${TRANSPORT} ${LINE_MENU}`)),
  H65: built(
    keysFrom(0, `${TOP} flow.help actually.help nowReading flow.exit practice dictation`),
    keysFrom(9, `${DOCK} word.3`),
  ),
  H66: built(keysFrom(0, `${TOP} study.switch study.exit study.replay study.sound`)),
  H67: built(
    keysFrom(0, `${TOP} study.switch study.help study.exit study.replay study.peek study.answer`),
  ),
  H69: planned(),
}
