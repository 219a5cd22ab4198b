import { failed, position, type TypingSession, typingAt, wantedAt } from '../typing-session'
import { joinJamo, normalizeKey } from './spellings'
import type { TypingGroup } from './target'

/** What shows of a line that is typed by ear. */
export type DictationBlind = {
  kind: 'blind'
  typed: string
  /** Where in `typed` the mistake begins; its end where there is none. */
  wrongAt: number
  /** Keys that are nothing yet, or with an error never will be. */
  pending: string
  error: boolean
  /** The unit that the user had a look at. */
  peek: string | null
  /** How often the line was played again. */
  replays: number
}

export function blindOf(
  session: TypingSession,
  groups: readonly TypingGroup[],
  peek: string | null,
  replays = 0,
): DictationBlind {
  const error = failed(session)
  const { matcher, input, target } = session
  const waiting = waitingKeys(session)
  const right = shownUnits(session)
  // The keys typed for a letter may be others than the line shows.
  const shown = matcher && !error ? target.slice(0, right) : [...input]
  // The wrong key came after those that waited.
  const isBrokenOff = matcher && error
  if (isBrokenOff) shown.splice(right, 1, joinJamo(waiting + (input[right] ?? '')))
  const between = textsBetween(groups)
  const givenAt = (i: number) => {
    const text = between.get(i) ?? ''
    if (HOLDS_WORD.test(text)) return i <= right ? text : ''
    // A blank would tell that the word ends here.
    return matcher && i < right ? text : ''
  }
  const textOf = (units: readonly string[]) =>
    [...units, ''].map((unit, i) => givenAt(i) + unit).join('')
  return {
    kind: 'blind',
    typed: textOf(shown),
    wrongAt: textOf(shown.slice(0, right)).length,
    pending: isBrokenOff ? '' : joinJamo(waiting),
    error,
    peek,
    replays,
  }
}

/** As they were typed, which may be on a Korean keyboard. */
function waitingKeys({ pending, typed = [] }: TypingSession): string {
  const last = typed.slice(typed.length - pending.length)
  return last.map(normalizeKey).join('') === pending ? last.join('') : pending
}

const HOLDS_WORD = /[\p{L}\p{N}]/u

/**
 * What isn't typed, by the unit after it: blanks and marks, and words that may be heard, such as the
 * NHK of NHKを見る.
 */
function textsBetween(groups: readonly TypingGroup[]): Map<number, string> {
  const texts = new Map<number, string>()
  let between = ''
  for (const { ch, unit } of groups.flatMap(({ chars }) => chars)) {
    if (unit < 0) between += ch
    else {
      if (between) texts.set(unit, between)
      between = ''
    }
  }
  return texts
}

/** How many units show as typed. Keys that can be read in several ways count as the furthest. */
const shownUnits = (session: TypingSession): number =>
  session.matcher && session.pending === '' && !failed(session)
    ? typingAt(session)
    : position(session)

/** The unit to type next; null after the last. */
export const nextUnit = (session: TypingSession): string | null =>
  session.target[wantedAt(session)] ?? null
