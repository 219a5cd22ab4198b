import type { HttpResponse } from '@/platform/http/types'

/**
 * Returns the size in bytes of the whole file that a response contains, or contains a part of. Null
 * if the server doesn't state it.
 */
export function fileSizeOf({ status, headers }: HttpResponse): number | null {
  const isPart = status === 206
  // "bytes 0-99/123456"
  const size = isPart
    ? /\/(\d+)$/.exec(headers.get('content-range') ?? '')?.[1]
    : headers.get('content-length')
  const bytes = Number(size)
  return Number.isSafeInteger(bytes) && bytes > 0 ? bytes : null
}
