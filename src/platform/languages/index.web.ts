import type { Languages } from './types'

/** The bare page reads it too, when the app's script doesn't arrive. */
const SHOWN = 'tavolin.language'

export const languages: Languages = {
  follow(listener) {
    const tell = () => listener(navigator.languages)
    // Comes first: Node, which has languages but no user, fails here.
    window.addEventListener('languagechange', tell)
    tell()
  },
  keepShown: lang => localStorage.setItem(SHOWN, lang),
  lastShown: () => localStorage.getItem(SHOWN),
}
