import { failed, position, type TypingSession } from '../typing-session'
import { answerFlick, answerKeys, answerNote } from './kana-guide'
import type { TypingGroup, TypingTarget } from './target'
import { isTyped, type TypedLine } from './typed-line'

/** A line that is typed while it is in sight. */
export type TypedLineView = {
  groups: readonly TypingGroup[]
  /** How many units are typed. */
  pos: number
  error: boolean
  passed: boolean
  label: KeyLabel | null
  answer: UnitAnswer | null
  current: CurrentUnit | null
  /** The units that had to be shown. */
  stuck: readonly string[]
  /** Grows with every mistake, upon which the line shakes. */
  shake: number
}

/** The keys typed for a unit. */
export type KeyLabel = { unit: number; text: string; tone: '' | 'ok' | 'bad' }

/** How a unit is typed. */
export type UnitAnswer = {
  /** As the line shows it. */
  unit: string
  keys: string
  /** On the phone's twelve keys. */
  flick: string | null
  note: string | null
  /** The keys to light up on the app's keyboard. */
  light: readonly string[]
}

/** The unit being typed. */
export type CurrentUnit = {
  kana: string
  /** As the line shows it. */
  shown: string
  units: readonly string[]
  pos: number
}

export function typedLineView(target: TypingTarget, line: TypedLine): TypedLineView {
  const { session, revealAt, stuck, errors } = line
  const pos = position(session)
  const current = currentUnit(target, pos)
  return {
    ...{ groups: target.groups, pos, current, stuck, shake: errors },
    error: failed(session),
    passed: isTyped(line),
    label: keyLabel(line, pos),
    answer: current && revealAt === pos ? answerOf(current, session) : null,
  }
}

/** More than that would reach over the words beside it. */
const KEYS_SHOWN = 8

/** The keys being typed, else those that completed the unit before. */
function keyLabel(line: TypedLine, pos: number): KeyLabel | null {
  const { keys, done, session } = line
  if (isTyped(line)) return null
  if (keys) {
    return { unit: pos, text: keys.slice(-KEYS_SHOWN), tone: failed(session) ? 'bad' : '' }
  }
  return done?.text ? { unit: done.unit, text: done.text.slice(-KEYS_SHOWN), tone: 'ok' } : null
}

function currentUnit({ units, groups }: TypingTarget, pos: number): CurrentUnit | null {
  const kana = units[pos]
  if (kana === undefined) return null
  const chars = groups.flatMap(group => group.chars).filter(char => char.unit === pos)
  return { kana, shown: chars.map(({ ch }) => ch).join('') || kana, units, pos }
}

function answerOf({ kana, shown, units, pos }: CurrentUnit, session: TypingSession): UnitAnswer {
  const keys = answerKeys(units, pos) ?? ''
  const { pending } = session
  const rest = keys.startsWith(pending) ? keys.slice(pending.length) : keys
  return {
    unit: shown,
    keys,
    flick: answerFlick(kana),
    note: answerNote(kana),
    light: failed(session) ? ['back'] : [...new Set(rest)],
  }
}
