import { languages } from '../languages/index.web'
import type { IsFirstStart } from './types'

export const isFirstStart: IsFirstStart = async () => {
  // This answer is there at once.
  if (hasShownApp()) return false
  // Older browsers can't tell, and some refuse.
  const stored = await globalThis.indexedDB?.databases?.().catch(() => null)
  return stored?.length === 0
}

function hasShownApp(): boolean {
  try {
    return languages.lastShown() !== null
  } catch {
    return false
  }
}
