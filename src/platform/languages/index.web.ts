import type { Languages } from './types'

export const languages: Languages = {
  follow(listener) {
    const tell = () => listener(navigator.languages)
    tell()
    window.addEventListener('languagechange', tell)
  },
}
