import { logReason } from '@/core/net/net-error'

/**
 * Writes what the app notes by itself. A phone's database throws while the disk is full, and that
 * keeps nobody from what they came for.
 */
export function writeAside(failure: string, write: () => void): void {
  try {
    write()
  } catch (error) {
    console.warn(`[Tavolin] ${failure}：`, logReason(error))
  }
}
