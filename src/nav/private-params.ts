import { sha256Hex } from '@/core/files/sha256'
import { containsSecretUrl } from '@/core/net/has-secret'
import { safeSessionStorage } from './session-storage'

// Page URLs end up in the browser's history and, after a reload, in server logs. A private feed's
// URL gives access to anyone who has it, so it is replaced by a hash, and the tab's session storage
// maps that back to the URL.

const PREFIX = 'private.'

/** Returns the value as it may appear in a page's URL. */
export function maskSecret(value: string): string {
  const storage = safeSessionStorage()
  if (!storage || !containsSecretUrl(value)) return value
  const masked = PREFIX + sha256Hex(value).slice(0, 32)
  storage.setItem(masked, value)
  return masked
}

/** Returns the original value. */
export const unmaskSecret = (value: string): string =>
  (value.startsWith(PREFIX) && safeSessionStorage()?.getItem(value)) || value
