import { followHeardLine } from '@/playback/core/floating-line'
import { useRoutine } from '../use-routine'

/** The window over other apps is there for whatever plays, also before a player was opened. */
export const useFloatingLine = () => useRoutine(followHeardLine)
