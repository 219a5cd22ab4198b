import { EPISODE, SHOWS } from '../samples'
import type { ScreenTable } from '../types'
import {
  actuallyHelp,
  listenDock,
  lookupAnyWord,
  nowReading,
  playerTop,
  wordOfLine,
} from './controls'

/** An episode as it plays, line by line. */
export const H21 = (): ScreenTable => ({
  controls: [
    ...playerTop(),
    actuallyHelp(3),
    nowReading(4),
    ...listenDock(5, { isSaved: true, repeats: true }),
    wordOfLine(16),
  ],
  other: [lookupAnyWord],
  ellipsis: [EPISODE, SHOWS.yurutto, '「先……好」「……着备用」「就这样放着」'],
})
