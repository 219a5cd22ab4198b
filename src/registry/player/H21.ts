import { table } from '../rows'
import { EPISODE, SHOWS } from '../samples'
import {
  actuallyHelp,
  listenDock,
  lookupAnyWord,
  nowReading,
  playerTop,
  wordOfLine,
} from './controls'

/** The player during playback, showing the current line. */
export const H21 = table(() => ({
  controls: [
    ...playerTop(),
    actuallyHelp(3),
    nowReading(4),
    ...listenDock(5, { isSaved: true, repeats: true }),
    wordOfLine(16),
  ],
  other: [lookupAnyWord],
  ellipsis: [EPISODE, SHOWS.yurutto, '「先……好」「……着备用」「就这样放着」'],
}))
