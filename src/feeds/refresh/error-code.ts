import { isNetError } from '@/core/net/net-error'
import { ParseError } from '../fetch/fetch-feed'

/** The error code stored with a source: "offline", "http 404", "notFeed". */
export function errorCode(error: unknown): string {
  if (isNetError(error)) return [error.kind, error.status].filter(Boolean).join(' ')
  return error instanceof ParseError ? error.kind : 'error'
}
