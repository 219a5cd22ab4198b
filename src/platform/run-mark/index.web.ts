import type { RunMark } from './types'

// Files would be too slow: a page that is being closed waits for nothing.
const KEY = 'telemetry-run'

export const runMark: RunMark = {
  read: () => localStorage.getItem(KEY),
  write: text => localStorage.setItem(KEY, text),
  remove: () => localStorage.removeItem(KEY),
}
