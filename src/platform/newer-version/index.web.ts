import type { NewerVersion } from './types'

const TIMEOUT_MS = 3000

/** Script that starts the app. Its name contains a hash of everything in the app. */
const ENTRY = /\/[^"]*\/entry-[^"]*/

const MISSING = 'missing-part'

/** Reports a missing file that isn't a script. Only the caller that requested it knows of that. */
export const reportMissingPart = () => window.dispatchEvent(new Event(MISSING))

export const newerVersion: NewerVersion = {
  async isAvailable() {
    try {
      const signal = AbortSignal.timeout(TIMEOUT_MS)
      const page = await (await fetch('/', { cache: 'no-store', signal })).text()
      // A page without that script comes from something in between, such as a network's login page.
      const [entry] = ENTRY.exec(page) ?? []
      return entry !== undefined && !document.querySelector(`script[src="${entry}"]`)
    } catch {
      return false
    }
  },
  onMissingPart(listener) {
    const onError = ({ target }: Event) => {
      if (target instanceof HTMLScriptElement) listener()
    }
    // Errors of script elements don't bubble, so listen in the capture phase.
    window.addEventListener('error', onError, true)
    window.addEventListener(MISSING, listener)
    return () => {
      window.removeEventListener('error', onError, true)
      window.removeEventListener(MISSING, listener)
    }
  },
}
