import type { RunMark } from './types'

// Uses localStorage, because a page that is being closed doesn't wait for files.
const KEY = 'telemetry-run'

export const runMark: RunMark = {
  read: () => localStorage.getItem(KEY),
  write: text => localStorage.setItem(KEY, text),
  remove: () => localStorage.removeItem(KEY),
}
