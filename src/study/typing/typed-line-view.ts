import { failed, position, wantedAt } from '../typing-session'
import { answerOf } from './answer'
import { answerFlick, answerNote } from './kana-guide'
import { joinJamo } from './spellings'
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
  /** The unit being typed. */
  current: UnitAnswer | null
  /** The same, where the user is to be shown how to type it. */
  answer: UnitAnswer | null
  /** The units that had to be shown. */
  stuck: readonly string[]
  /** Grows with every mistake, upon which the line shakes. */
  shake: number
}

/** The keys typed for a unit. Wrong ones come with the key that takes them back. */
export type KeyLabel = { unit: number; text: string; tone: '' | 'ok' | 'bad' }

/** How a unit is typed. */
export type UnitAnswer = {
  /** As the line shows it. */
  unit: string
  /** As it is typed in its own letters. */
  typed: string
  /** On a Latin keyboard. */
  keys: string
  /** On the phone's twelve keys. */
  flick: string | null
  note: string | null
  /** The keys to light up on the app's keyboard. */
  light: readonly string[]
}

export function typedLineView(target: TypingTarget, line: TypedLine): TypedLineView {
  const { session, revealAt, stuck, errors } = line
  const pos = position(session)
  const current = currentUnit(target, line)
  return {
    groups: target.groups,
    pos,
    current,
    stuck,
    shake: errors,
    error: failed(session),
    passed: isTyped(line),
    label: keyLabel(line, pos),
    answer: revealAt === wantedAt(session) && current?.keys ? current : null,
  }
}

/** More than that would reach over the words beside it. */
const KEYS_SHOWN = 8
const WRONG_SHOWN = 5

/** The keys being typed, else those that completed the unit before. */
function keyLabel(line: TypedLine, pos: number): KeyLabel | null {
  const { keys, done, session } = line
  if (isTyped(line)) return null
  const shown = (typed: string) => joinJamo(typed).slice(-KEYS_SHOWN)
  if (keys && failed(session)) {
    // Until they are taken back, no other key counts.
    return { unit: pos, text: `${joinJamo(keys).slice(-WRONG_SHOWN)} ⌫`, tone: 'bad' }
  }
  if (keys) return { unit: pos, text: shown(keys), tone: '' }
  return done?.text ? { unit: done.unit, text: shown(done.text), tone: 'ok' } : null
}

function currentUnit({ units, groups }: TypingTarget, { session }: TypedLine): UnitAnswer | null {
  const at = wantedAt(session)
  const typed = units[at]
  if (typed === undefined) return null
  const chars = groups.flatMap(group => group.chars).filter(char => char.unit === at)
  const { keys, left } = answerOf(session) ?? { keys: '', left: '' }
  const isKana = !session.matcher
  return {
    unit: chars.map(({ ch }) => ch).join('') || typed,
    typed,
    keys,
    flick: isKana ? answerFlick(typed) : null,
    note: isKana ? answerNote(typed) : null,
    light: failed(session) || left === '' ? ['back'] : [...new Set(left)],
  }
}
