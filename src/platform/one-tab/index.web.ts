import { NotSecurePage, type OneTab } from './types'

const LOCK = 'tavolin'
const OPEN_HERE = 'open here'

/** A page that is being reloaded still holds the lock for a moment. */
const RELOAD_MS = 400

let claimed: Promise<void> | null = null
let isOurs = false
let save = async () => {}
let otherTabs: BroadcastChannel | undefined

function claimLock(onWaiting: () => void): Promise<void> {
  if (!navigator.locks) return Promise.reject(new NotSecurePage('no Web Locks'))
  otherTabs ??= new BroadcastChannel(LOCK)
  otherTabs.onmessage = ({ data }) => {
    if (data === OPEN_HERE) letGo()
  }
  return new Promise((resolve, reject) => {
    let turn: AbortController
    function ask() {
      turn = new AbortController()
      navigator.locks
        .request(LOCK, { signal: turn.signal }, () => {
          clearTimeout(waiting)
          document.removeEventListener('visibilitychange', askInFront)
          isOurs = true
          resolve()
          // Never settles: the browser frees the lock when the tab goes away.
          return new Promise(() => {})
        })
        .catch(error => {
          if (error.name === 'AbortError') return
          clearTimeout(waiting)
          reject(error)
        })
    }
    // Behind the tab that has the app, this one would take it as soon as that one is reloaded.
    const askInFront = () => {
      if (document.hidden) return turn.abort()
      onWaiting()
      ask()
    }
    const waiting = setTimeout(async () => {
      // A busy page also hears late of what it has got.
      const { held = [] } = await navigator.locks.query()
      if (isOurs || !held.some(({ name }) => name === LOCK)) return
      onWaiting()
      document.addEventListener('visibilitychange', askInFront)
      if (document.hidden) turn.abort()
    }, RELOAD_MS)
    ask()
  })
}

/** Only a page that has ended can't write any more. A tab that waits, too, goes behind the asking one. */
async function letGo() {
  try {
    if (isOurs) await save()
    location.reload()
  } catch (error) {
    console.warn('[Tavolin] 没存好，这个标签页先不让出来：', error)
  }
}

export const oneTab: OneTab = {
  claim(onWaiting) {
    claimed ??= claimLock(onWaiting).catch(error => {
      claimed = null
      throw error
    })
    return claimed
  },
  askForIt: () => otherTabs?.postMessage(OPEN_HERE),
  beforeLettingGo(work) {
    save = work
  },
}
