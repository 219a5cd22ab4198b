import type { ScriptErrors } from './types'

export const scriptErrors: ScriptErrors = {
  listen(listener) {
    // The browser's own warnings, for instance about slow layout, have no `error`.
    window.addEventListener('error', event => {
      if (event.error) listener(false)
    })
    window.addEventListener('unhandledrejection', () => listener(false))
  },
  // A browser doesn't end a page because of an error.
  intercept() {},
}
