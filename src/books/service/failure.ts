import { isNetError, logReason, type NetErrorKind } from '@/core/net/net-error'

/** Why a shelf, a text or a recording is unavailable. */
export type BookFailure =
  | { kind: Exclude<NetErrorKind, 'http'> }
  | { kind: 'http'; status: number }
  /** The response contains nothing to read or hear. */
  | { kind: 'empty' }
  /** The text of an imported book is gone. */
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

/** Short enough for users to read out to support. */
const MAX_DETAIL = 80

export function failureOf(error: unknown): BookFailure {
  if (error instanceof BookError) return { kind: error.kind }
  if (!isNetError(error)) return { kind: 'error', detail: logReason(error).slice(0, MAX_DETAIL) }
  const { kind, status = 0 } = error
  return kind === 'http' ? { kind, status } : { kind }
}
