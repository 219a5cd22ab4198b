import { logReason } from '@/core/net/net-error'

/**
 * Runs a write that isn't what the user asked for, and only logs a failure. On phones, the database
 * throws while the disk is full.
 */
export function tryWrite(failure: string, write: () => void): void {
  try {
    write()
  } catch (error) {
    console.warn(`[Tavolin] ${failure}：`, logReason(error))
  }
}
