import type { CrashMarker } from './types'

// Uses localStorage, because a page that is being closed doesn't wait for files.
const KEY = 'telemetry-run'

export const crashMarker: CrashMarker = {
  read: () => localStorage.getItem(KEY),
  write: text => localStorage.setItem(KEY, text),
  remove: () => localStorage.removeItem(KEY),
}
