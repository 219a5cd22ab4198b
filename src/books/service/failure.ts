import { isNetError, logReason, type NetErrorKind } from '@/core/net/net-error'

/** Why a shelf, a text or a recording can't be had. */
export type BookFailure =
  | { kind: Exclude<NetErrorKind, 'http'> }
  | { kind: 'http'; status: number }
  /** An answer came, but there is nothing in it to read or hear. */
  | { kind: 'empty' }
  /** The text of one of the user's own books is gone. */
  | { kind: 'missing' }
  | { kind: 'error'; detail: string }

export class BookError extends Error {
  override name = 'BookError'
  readonly kind: 'empty' | 'missing'

  constructor(kind: BookError['kind']) {
    super(kind)
    this.kind = kind
  }
}

/** Short enough to be read out to whoever is asked for help. */
const MAX_DETAIL = 80

export function failureOf(error: unknown): BookFailure {
  if (error instanceof BookError) return { kind: error.kind }
  if (!isNetError(error)) return { kind: 'error', detail: logReason(error).slice(0, MAX_DETAIL) }
  const { kind, status = 0 } = error
  return kind === 'http' ? { kind, status } : { kind }
}
