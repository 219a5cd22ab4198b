import type { ScriptErrors } from './types'

export const scriptErrors: ScriptErrors = {
  listen(listener) {
    // The browser's own complaints, as about slow layout, come without an error.
    window.addEventListener('error', event => {
      if (event.error) listener(false)
    })
    window.addEventListener('unhandledrejection', () => listener(false))
  },
  // A browser ends no page for an error.
  settle() {},
}
