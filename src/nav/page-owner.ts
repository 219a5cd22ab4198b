import { GUEST } from '@/core/gate/data-owner'
import { closeUsersPages } from './navigate-ops'
import { safeSessionStorage } from './session-storage'

const KEY = 'tavolin.pages.owner'

/** Outlives a reload, because pages do, and another account may have signed in meanwhile. */
let owner = safeSessionStorage()?.getItem(KEY) ?? GUEST

/** Closes the previous user's pages. A guest's pages stay open when they sign in. */
export function switchPageOwner(next: string): void {
  if (owner !== GUEST && owner !== next) {
    closeUsersPages()
    safeSessionStorage()?.clear()
  }
  owner = next
  safeSessionStorage()?.setItem(KEY, next)
}
