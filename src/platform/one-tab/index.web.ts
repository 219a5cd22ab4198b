import { NotSecurePage, type OneTab } from './types'

const LOCK = 'tavolin'

/** A page that is being reloaded still holds the lock for a moment. */
const RELOAD_MS = 400

let claimed: Promise<void> | null = null

function claimLock(onWaiting: () => void): Promise<void> {
  if (!navigator.locks) return Promise.reject(new NotSecurePage('no Web Locks'))
  return new Promise((resolve, reject) => {
    const waiting = setTimeout(onWaiting, RELOAD_MS)
    navigator.locks
      .request(LOCK, () => {
        clearTimeout(waiting)
        resolve()
        // Never settles: the browser frees the lock when the tab goes away.
        return new Promise(() => {})
      })
      .catch(reject)
  })
}

export const oneTab: OneTab = {
  claim(onWaiting) {
    claimed ??= claimLock(onWaiting)
    return claimed
  },
}
