import type { TypingTarget } from '@/study/typing/target'
import { isTyped, type TypedLine, untyped } from '@/study/typing/typed-line'
import { type TypedLineView, typedLineView } from '@/study/typing/typed-line-view'
import {
  keysIn,
  pressKey,
  readText,
  showHow,
  takeBack,
  typeForUser,
} from '@/study/typing/typing-steps'

// The sentences of a clip are typed one after another. Nothing changes a drill; all that happens
// gives a new one, or the same where there is nothing to do.

export type ClipDrill = {
  targets: readonly TypingTarget[]
  /** The current sentence; past the last when all are typed. */
  index: number
  line: TypedLine | null
}

/** How long a sentence stays once it is typed. */
export const CLIP_DRILL_PASS_MS = 1200

export function drillAt(targets: readonly TypingTarget[], wanted: number): ClipDrill {
  const index = Math.min(Math.max(wanted, 0), targets.length)
  const target = targets[index]
  return { targets, index, line: target ? untyped(target) : null }
}

export const drillDone = ({ index, targets }: ClipDrill): boolean => index >= targets.length

/** Whether the current sentence is typed. */
export const drillPassed = ({ line }: ClipDrill): boolean => line !== null && isTyped(line)

function change(drill: ClipDrill, next: (line: TypedLine) => TypedLine): ClipDrill {
  const line = drill.line && next(drill.line)
  return line === drill.line ? drill : { ...drill, line }
}

export const drillType = (drill: ClipDrill, text: string): ClipDrill =>
  change(drill, line => keysIn(line, text).reduce(typeOrShow, line))

/** What is typed after a mistake isn't taken, but seen with it. */
function typeOrShow(line: TypedLine, key: string): TypedLine {
  const next = pressKey(line, key)
  return next === line && !isTyped(line) ? { ...line, keys: line.keys + key } : next
}

export const drillErase = (drill: ClipDrill): ClipDrill => change(drill, takeBack)

/** Shows how the current unit is typed. */
export const drillHint = (drill: ClipDrill): ClipDrill => change(drill, showHow)

/** Shows it, and types it for the user. */
export const drillSkip = (drill: ClipDrill): ClipDrill => change(drill, typeForUser)

/** Takes the whole text of the phone's own keyboard; `fromNow` when it was just emptied. */
export const drillKanaText = (drill: ClipDrill, text: string, fromNow = false): ClipDrill =>
  change(drill, line => readText(line, text, fromNow))

/** The current sentence as it shows; null after the last. */
export function drillLine({ targets, index, line }: ClipDrill): TypedLineView | null {
  const target = targets[index]
  return target && line ? typedLineView(target, line) : null
}
