import type { Clipboard } from './types'

export const clipboard: Clipboard = {
  async read() {
    try {
      return await navigator.clipboard.readText()
    } catch {
      return null
    }
  },
  async write(text) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return false
    }
  },
}
