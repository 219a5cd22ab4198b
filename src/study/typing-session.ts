import type { Matcher } from './typing/lattice'
import { feedRomaji, isWaiting } from './typing/romaji'
import { normalizeKey } from './typing/spellings'

/** How far the typing of a line has come. Nothing changes a session; every key gives a new one. */
export type TypingSession = {
  /** The units to type. */
  target: readonly string[]
  /** The units typed so far; the last may be wrong. */
  input: readonly string[]
  /** What is no unit yet: kana that begin one, then letters. */
  pending: string
  /** The romaji that wait can't become kana any more. */
  invalid: boolean
  mode: 'kana' | 'direct'
  /** Reads the keys, where romaji don't. */
  matcher?: Matcher
  /** All keys that the matcher took as typed, one character each, and the unit at which they begin. */
  typed?: readonly string[]
  from?: number
  /** The units that the furthest reading of the keys has reached. */
  ahead?: number
  /** The unit that the next key may begin. */
  next?: number
  /** The session before the key that made it fail. */
  undo?: TypingSession
  /** The last n became ん at once. */
  autoN?: true
  /** The session without a second n that may have belonged to that ん, until a kana tells. */
  spareN?: TypingSession
}

export type Typed = {
  session: TypingSession
  /** Whether the key was taken. */
  accepted: boolean
  error: boolean
  /** Whether the line is typed. */
  passed: boolean
}

/** A key of a line that is typed as it is written. Some Arabic keys give two letters. */
export const DIRECT_KEY = /^(?:[\p{L}\p{M}\p{N}'-]|\p{Script=Arabic}{2})$/u

export function createSession(
  target: readonly string[],
  mode: TypingSession['mode'] = 'kana',
  matcher?: Matcher,
): TypingSession {
  const session = { target, input: [], pending: '', invalid: false, mode }
  return matcher ? { ...session, matcher, typed: [] } : session
}

/** How many units are typed right. */
export function position({ input, target }: TypingSession): number {
  const wrong = input.findIndex((unit, i) => unit !== target[i])
  return wrong < 0 ? input.length : wrong
}

export const failed = (session: TypingSession): boolean =>
  session.invalid || position(session) < session.input.length

export const complete = (session: TypingSession): boolean =>
  !failed(session) && session.pending === '' && session.input.length === session.target.length

/** The unit that is being typed. */
export const typingAt = (session: TypingSession): number =>
  Math.max(position(session), session.ahead ?? 0)

/**
 * The unit that the user wants help with. Keys that may become more of one can be all of it, as the
 * "is" of 있, which is also typed "iss".
 */
export const wantedAt = (session: TypingSession): number =>
  Math.max(position(session), session.next ?? 0)

/** After a mistake no key is taken until it is erased. */
export function typeChar(session: TypingSession, key: string): Typed {
  if (complete(session)) return { session, accepted: false, error: false, passed: true }
  if (failed(session)) return { session, accepted: false, error: true, passed: false }
  return session.matcher ? typeDirect(session, key) : typeRomaji(session, key)
}

const taken = (session: TypingSession): Typed => ({
  session,
  accepted: true,
  error: failed(session),
  passed: complete(session),
})

function typeDirect(session: TypingSession, key: string): Typed {
  const matched = matchedWith(session, [...session.typed!, ...key])
  if (matched) return taken(matched)
  if (key === "'" || key === '-') {
    return { session, accepted: false, error: false, passed: false }
  }
  const right = session.target.slice(0, position(session))
  // The key of the right letter is still a mistake, when another spelling was begun.
  const wrong = key === session.target[right.length] ? `${key}\u200b` : key
  return taken({ ...session, input: [...right, wrong] })
}

function matchedWith(session: TypingSession, typed: readonly string[]): TypingSession | null {
  const { status, pos, pending, ahead, next } = session.matcher!.read(
    typed.map(normalizeKey),
    session.from,
  )
  if (status === 'dead') return null
  // What may be left out at the end isn't waited for.
  const input = status === 'done' ? session.target : session.target.slice(0, pos)
  return { ...session, typed, input, pending, ahead: ahead ?? pos, next }
}

/** The kana that begin a unit, and the letters that may become more of it. */
export function waitingParts(pending: string): { kana: string; letters: string } {
  const [kana] = /^[ぁ-ゖー]*/.exec(pending)!
  return { kana, letters: pending.slice(kana.length) }
}

const withoutMemory = ({ undo: _, autoN: _auto, spareN: _spare, ...session }: TypingSession) =>
  session

function typeRomaji(session: TypingSession, key: string): Typed {
  const base: TypingSession = withoutMemory(session)
  const { target, input } = base
  const { kana, letters } = waitingParts(base.pending)
  const { out, pending, invalid } = feedRomaji(letters, key)
  const made = kana + out
  // ねぇ is typed as ね and ぇ.
  const isBegun = made !== target[input.length] && target[input.length]?.startsWith(made)
  const next: TypingSession = {
    ...base,
    input: isBegun ? input : [...input, ...unitsIn(made, target.slice(input.length))],
    pending: isBegun ? made + pending : pending,
    invalid: base.invalid || invalid,
  }
  const { length } = next.input
  if (next.pending === 'n' && !next.invalid) {
    if (out === '' && target[length] === 'ん') {
      next.input = [...next.input, 'ん']
      next.pending = ''
      next.autoN = true
    } else if (length >= target.length) {
      next.pending = ''
    } else if (length === target.length - 1 && target[length] === 'ん') {
      next.input = [...next.input, 'ん']
      next.pending = ''
    }
  }
  const spared = session.spareN && typeRomaji(session.spareN, key)
  const isSpared = spared && !spared.error
  if (failed(next)) return isSpared ? spared : taken({ ...next, undo: base })
  if (session.autoN && session.pending === '' && key === 'n') {
    // Of んん, typed "nnnn", the third n may be the first of the second ん.
    next.spareN = isSpared ? spared.session : base
  }
  // Of ほんや, typed "honnya", the y could still belong to にゃ.
  else if (isSpared && made === '') next.spareN = spared.session
  return taken(next)
}

/** What is one kana to who types it, words may part: ひゃ into ひ and ゃ. */
function unitsIn(made: string, target: readonly string[]): string[] {
  const units: string[] = []
  for (let rest = made; rest !== ''; rest = rest.slice(units.at(-1)!.length)) {
    const unit = target[units.length]
    if (!unit || !rest.startsWith(unit)) return [made]
    units.push(unit)
  }
  return units
}

/** Takes back the last key. What is complete stays. */
export function erase(session: TypingSession): TypingSession {
  if (complete(session)) return session
  const { undo, matcher, input, pending, spareN } = session
  if (matcher) return eraseDirect(session)
  if (undo && failed(session)) {
    // Where a wrong kana goes, its letters go as well.
    if (undo.input.length === input.length) return undo
    return { ...undo, pending: waitingParts(undo.pending).kana }
  }
  const base = withoutMemory(session)
  if (pending === '') return { ...base, input: input.slice(0, -1) }
  const rest = pending.slice(0, -1)
  return {
    ...base,
    pending: rest,
    invalid: !isWaiting(waitingParts(rest).letters),
    ...(spareN && rest !== '' && { spareN: erase(spareN) }),
  }
}

function eraseDirect(session: TypingSession): TypingSession {
  const { typed = [], from = 0 } = session
  if (failed(session)) return matchedWith(session, typed) ?? session
  // The keys from before a skipped unit are forgotten, so whole units go.
  if (typed.length === 0 && from > 0) return typedTo(session, from - 1)
  return matchedWith(session, typed.slice(0, -1)) ?? session
}

/** Types the current unit for the user. */
export const fillIn = (session: TypingSession): TypingSession =>
  typedTo(session, wantedAt(session) + 1)

/** The session as it is when so many units are typed. */
export function typedTo(session: TypingSession, count: number): TypingSession {
  const { target, matcher } = session
  const input = target.slice(0, count)
  if (!matcher) return { ...createSession(target), input }
  return matchedWith({ ...session, from: input.length }, []) ?? session
}
