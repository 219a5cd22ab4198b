import type { StudyLang } from '@/core/lang/packs'
import { complete, createSession, type TypingSession } from '../typing-session'
import type { TypingTarget } from './target'

/** A line as far as it is typed, with the mistakes of the user and the help they had. */
export type TypedLine = {
  session: TypingSession
  lang?: StudyLang
  /** The keys typed of the current unit. */
  keys: string
  /** The unit just completed, and what completed it. */
  done: { unit: number; text: string } | null
  /** The unit of the latest mistake, and how many were made there. */
  missAt: number
  misses: number
  errors: number
  /** Whether the user is shown how to type what they keep getting wrong. */
  isHelped: boolean
  /** The unit that they are shown. */
  revealAt: number | null
  /** All units that had to be shown. */
  stuck: readonly string[]
  /** The unit at which the text of the phone's own keyboard begins. */
  kanaBase?: number
}

export const untyped = (target: TypingTarget, isHelped = true): TypedLine => ({
  session: createSession(target.units, target.mode, target.matcher),
  lang: target.lang,
  keys: '',
  done: null,
  missAt: -1,
  misses: 0,
  errors: 0,
  isHelped,
  revealAt: null,
  stuck: [],
})

export const isTyped = ({ session }: TypedLine): boolean => complete(session)
