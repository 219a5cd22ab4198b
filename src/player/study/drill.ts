import type { TypingTarget } from '@/study/typing/target'
import { untyped } from '@/study/typing/typed-line'
import { position, typeChar } from '@/study/typing-session'
import { type Drill, type DrillMode, setStudy, study } from './state'
import { targetOf } from './targets'
import { lineKeyOf, type StudyLine } from './view'

export const freshDrill = (key: string, mode: DrillMode, target: TypingTarget): Drill => ({
  // Who types by ear asks for what they need.
  ...untyped(target, mode === 'practice'),
  ...{ key, mode, peek: null, replays: 0, state: 'live', kanji: false },
})

/** The drill of the view's line; a new one until a key is typed. */
export function drillOf(
  view: StudyLine,
  mode: DrillMode,
  drill: Drill | null = study().drill,
): Drill | null {
  const key = lineKeyOf(mode, view)
  if (!view.cue || !key) return null
  if (drill?.key === key) return drill
  const target = targetOf(view.cue)
  return target.units.length > 0 ? freshDrill(key, mode, target) : null
}

/** Puts typed keys into the designed screens. */
export function seedDrill(line: StudyLine, mode: DrillMode, keys: string, pending?: string): void {
  let drill = drillOf(line, mode)
  if (!drill) return
  for (const key of keys) {
    const { session } = typeChar(drill.session, key)
    const isFurther: boolean = position(session) > position(drill.session)
    drill = { ...drill, session, keys: isFurther ? session.pending : drill.keys + key }
  }
  if (pending !== undefined) {
    drill = { ...drill, session: { ...drill.session, pending }, keys: pending }
  }
  setStudy({ drill })
}
