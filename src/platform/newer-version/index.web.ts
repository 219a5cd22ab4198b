import type { NewerVersion } from './types'

const ANSWERS_WITHIN_MS = 3000

/** Its name holds a hash of all that the app is made of. */
const ENTRY = /\/[^"]*\/entry-[^"]*/

const MISSING = 'missing-part'

/** For parts that aren't scripts: nobody but who has asked for one knows that it is missing. */
export const tellMissingPart = () => window.dispatchEvent(new Event(MISSING))

export const newerVersion: NewerVersion = {
  async isThere() {
    try {
      const signal = AbortSignal.timeout(ANSWERS_WITHIN_MS)
      const page = await (await fetch('/', { cache: 'no-store', signal })).text()
      // Some other page comes from what stands in between, as the login to a network does.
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
    // The errors of scripts reach nobody but their own elements and who listens on the way there.
    window.addEventListener('error', onError, true)
    window.addEventListener(MISSING, listener)
    return () => {
      window.removeEventListener('error', onError, true)
      window.removeEventListener(MISSING, listener)
    }
  },
}
