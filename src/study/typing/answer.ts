import { position, type TypingSession, waitingParts } from '../typing-session'
import { answerKeys, romajiOf } from './kana-guide'

/** How the current unit is typed: in one with what was typed of it, and what is left of that. */
export type Answer = { keys: string; left: string }

/** Null after the last unit, and for one that isn't heard. */
export function answerOf(session: TypingSession): Answer | null {
  const { matcher, pending, target } = session
  const at = position(session)
  const unit = target[at]
  if (unit === undefined) return null
  if (matcher) return goingOn(matcher.keysFor(at), pending)

  const { kana, letters } = waitingParts(pending)
  const isBegun = kana !== '' && unit.startsWith(kana)
  const keys = isBegun ? romajiOf(unit.slice(kana.length)) : answerKeys(target, at)
  const rest = keys === null ? null : goingOn([keys], letters)
  return isBegun && rest ? { ...rest, keys: romajiOf(kana) + rest.keys } : rest
}

/** The first spelling that begins with what was typed, else the first of all. */
function goingOn(spellings: readonly string[], typed: string): Answer | null {
  const keys = spellings.find(spelling => spelling.startsWith(typed)) ?? spellings[0]
  if (keys === undefined) return null
  return { keys, left: keys.startsWith(typed) ? keys.slice(typed.length) : keys }
}
