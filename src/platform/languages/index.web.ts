import type { Languages } from './types'

/** public/start-failure.js reads it too, if the app's script fails to load. */
const SHOWN = 'tavolin.language'

export const languages: Languages = {
  follow(listener) {
    const tell = () => listener(navigator.languages)
    // Must come first: it throws in Node, which has languages but no user.
    window.addEventListener('languagechange', tell)
    tell()
  },
  keepShown: lang => localStorage.setItem(SHOWN, lang),
  lastShown: () => localStorage.getItem(SHOWN),
}
