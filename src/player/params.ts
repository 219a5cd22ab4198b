import type { PlayerOverlay, PlayerUi } from './player-ui'

/** What the address of a player page asks for. */
export type PlayerParams = {
  /** The line to open, by its index. */
  cue?: number
  /** The same by its begin on the standard timeline, which other transcripts of the item share. */
  ref?: number
  /** Such begins of the lines that alone are to be heard. */
  refs?: readonly number[]
  ui: Partial<PlayerUi>
}

type Query = Readonly<Record<string, string | string[] | undefined>>

const OVERLAYS: readonly PlayerOverlay[] = [
  'picker',
  'speed',
  'lookup',
  'appearance',
  'confirm',
  'menu',
  'modes',
  'subs',
]

/** Only the demo world is played saved line by saved line; other items begin at the line. */
export function parsePlayerParams(query: Query, isDemo: boolean): PlayerParams {
  const textOf = (name: string) => [query[name]].flat()[0]
  const numberOf = (name: string) => {
    const text = textOf(name)
    return text && /^\d+$/.test(text) ? Number(text) : undefined
  }
  const cue = numberOf('at')
  const ref = numberOf('ref')
  const menuCue = numberOf('menu')
  const study = textOf('study')
  const refs = textOf('refs')
  const lookupWord = textOf('word')
  const overlay = OVERLAYS.find(name => name === textOf('overlay'))
  const isQueue = textOf('mode') === 'queue'
  const mode = isQueue ? (isDemo ? 'queue' : 'follow') : undefined
  const hasPlace = textOf('at') !== undefined || ref !== undefined
  return {
    ...(cue !== undefined && { cue }),
    ...(ref !== undefined && { ref }),
    ...(refs && /^\d+(,\d+)*$/.test(refs) && { refs: refs.split(',').map(Number) }),
    ui: {
      // Who comes for a certain line wants to look at it.
      ...(mode ? { mode } : hasPlace && { mode: 'paused' }),
      ...(textOf('view') === 'transcript' && { view: 'transcript' }),
      ...(overlay && { overlay }),
      ...(textOf('masked') === '1' && { masked: true }),
      ...(lookupWord && { lookupWord }),
      ...(menuCue !== undefined && { menuCue }),
      ...(textOf('transcript') === 'stopped' && { transcriptStopped: true }),
      ...((study === 'practice' || study === 'dictation') && { study }),
    },
  }
}
