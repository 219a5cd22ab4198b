import type { PlayerView } from '@/player/types'
import type { TypingTarget } from '@/study/typing/target'
import { untyped } from '@/study/typing/typed-line'
import { position, typeChar, typedTo } from '@/study/typing-session'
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
  const target = targetOf(view.cue)
  const own = drill?.key === key ? drill : null
  if (own && (own.state !== 'live' || isFor(own, target))) return own
  if (target.units.length === 0) return null
  const fresh = freshDrill(key, mode, target)
  return own
    ? { ...withTyped(fresh, own.left ?? own.session.input), kanaBase: own.kanaBase }
    : fresh
}

const isFor = ({ session }: Drill, { units }: TypingTarget): boolean =>
  session.target === units ||
  (session.target.length === units.length && units.every((unit, i) => unit === session.target[i]))

/** A line may get its readings only while it is typed. What was typed of them by then counts. */
function withTyped(fresh: Drill, typed: readonly string[]): Drill {
  const { target } = fresh.session
  // The last one is left to type, for it is what ends the line.
  const next = target.findIndex((unit, i) => unit !== typed[i] || i === target.length - 1)
  return { ...fresh, session: typedTo(fresh.session, next) }
}

/** What is typed right of a line, for when it is gone on with later. */
export const typedUnits = (drill: Drill | null): readonly string[] =>
  drill ? (drill.left ?? drill.session.input.slice(0, position(drill.session))) : []

export function typeAgain({ readingsComing }: PlayerView, typed: readonly string[]): void {
  const { drill } = study()
  if (!drill || typed.length === 0) return
  setStudy({ drill: readingsComing ? { ...drill, left: typed } : withTyped(drill, typed) })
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
