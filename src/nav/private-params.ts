import { sha256Hex } from '@/core/files/sha256'
import { holdsSecret } from '@/core/net/has-secret'
import { tabStorage } from './tab-storage'

// The address of a page lands in the browser's history and, with a reload, in the logs of servers.
// A feed's address that lets in whoever knows it may not stand there: a mark takes its place, and
// the tab remembers what it means.

const MARK = 'private.'

/** As the value may stand in a page's address. */
export function markPrivate(value: string): string {
  const storage = tabStorage()
  if (!storage || !holdsSecret(value)) return value
  const mark = MARK + sha256Hex(value).slice(0, 32)
  storage.setItem(mark, value)
  return mark
}

/** The value that the page was opened with. */
export const unmarked = (value: string): string =>
  (value.startsWith(MARK) && tabStorage()?.getItem(value)) || value
