import type { IsFirstStart } from './types'

export const isFirstStart: IsFirstStart = async () => {
  // Older browsers can't tell, and some refuse.
  const stored = await globalThis.indexedDB?.databases?.().catch(() => null)
  return stored?.length === 0
}
