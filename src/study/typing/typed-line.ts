import type { StudyLang } from '@/core/lang/packs'
import { complete, createSession, type TypingSession } from '../typing-session'
import type { TypingTarget } from './target'

/** A partly typed line, with the user's mistakes and the help they got. */
export type TypedLine = {
  session: TypingSession
  lang?: StudyLang
  /** Keys typed for the current unit. */
  keys: string
  /** The unit that was just completed, with its keys. */
  done: { unit: number; text: string } | null
  /** Unit of the latest mistake, and the number of mistakes there. */
  missAt: number
  misses: number
  errors: number
  /** Whether to show how to type a unit after repeated mistakes. */
  hasAutoReveal: boolean
  /** Index of the unit that the user is shown how to type. */
  revealAt: number | null
  /** All units that the user was shown. */
  stuck: readonly string[]
  /** Index of the unit at which the text of the phone's own keyboard begins. */
  kanaBase?: number
}

export const untyped = (target: TypingTarget, hasAutoReveal = true): TypedLine => ({
  session: createSession(target.units, target.mode, target.matcher),
  lang: target.lang,
  keys: '',
  done: null,
  missAt: -1,
  misses: 0,
  errors: 0,
  hasAutoReveal,
  revealAt: null,
  stuck: [],
})

export const isTyped = ({ session }: TypedLine): boolean => complete(session)
