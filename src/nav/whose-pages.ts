import { GUEST } from '@/core/gate/data-owner'
import { closeUsersPages } from './navigate-ops'
import { tabStorage } from './tab-storage'

const KEY = 'tavolin.pages.owner'

/** A reload opens the pages again, maybe after somebody else has signed in in another browser tab. */
let owner = tabStorage()?.getItem(KEY) ?? GUEST

/** What one user has open isn't left for the next. Whoever signs in first goes on with it. */
export function showPagesOf(next: string): void {
  if (owner !== GUEST && owner !== next) {
    closeUsersPages()
    tabStorage()?.clear()
  }
  owner = next
  tabStorage()?.setItem(KEY, next)
}
