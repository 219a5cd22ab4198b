import { sha256Hex } from '@/core/files/sha256'
import { containsSecretUrl } from '@/core/net/has-secret'
import { tabStorage } from './tab-storage'

// Page URLs end up in the browser's history and, after a reload, in server logs. A private feed's
// URL gives access to anyone who has it, so it is replaced by a hash, and the tab's session storage
// maps that back to the URL.

const MARK = 'private.'

/** Returns the value as it may appear in a page's URL. */
export function markPrivate(value: string): string {
  const storage = tabStorage()
  if (!storage || !containsSecretUrl(value)) return value
  const mark = MARK + sha256Hex(value).slice(0, 32)
  storage.setItem(mark, value)
  return mark
}

/** Returns the original value. */
export const unmarked = (value: string): string =>
  (value.startsWith(MARK) && tabStorage()?.getItem(value)) || value
