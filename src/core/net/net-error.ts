import { sha256Hex } from '@/core/files/sha256'

export type NetErrorKind =
  /** The address, or the only way to reach it, is not https. */
  | 'insecure'
  | 'offline'
  | 'timeout'
  /** The server answered with an error status. */
  | 'http'
  | 'tooBig'
  /** The text is in an encoding that the caller can't read. */
  | 'charset'

export class NetError extends Error {
  override name = 'NetError'
  readonly kind: NetErrorKind
  readonly status?: number
  readonly url?: string

  constructor(kind: NetErrorKind, { status, url }: { status?: number; url?: string } = {}) {
    super([kind, status, url].filter(part => part !== undefined).join(' '))
    this.kind = kind
    this.status = status
    this.url = url
  }
}

export const isNetError = (value: unknown): value is NetError => value instanceof NetError

/** What may be logged of an error: addresses can hold the token of a private feed. */
export function logReason(error: unknown): string {
  if (isNetError(error)) return ['NetError', error.kind, error.status].join(' ').trim()
  const text = error instanceof Error ? `${error.name}: ${error.message}` : String(error)
  return text.replace(/\b[a-z][a-z\d+.-]*:\/\/[^\s"'<>]+/gi, '<url>')
}

/** What may be logged of an item's or a source's key, which can hold such a token too. */
export const logKey = (key: string): string => sha256Hex(key).slice(0, 16)
