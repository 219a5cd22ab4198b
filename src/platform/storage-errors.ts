// What can go wrong with the data that the app keeps on the device, told apart by code.

export type StorageErrorCode =
  /** The browser gives this page no storage (private window, site data switched off). */
  | 'noStorage'
  | 'diskFull'
  /** What is stored can't be read any more. */
  | 'damaged'
  /** What reads the data comes over the network, and didn't. */
  | 'notFetched'

const MESSAGE: Record<StorageErrorCode, string> = {
  noStorage: 'the browser gives this page no storage',
  diskFull: 'no space left on the device',
  damaged: 'the stored data is damaged',
  notFetched: 'a part of the app could not be fetched',
}

/** SQLite's own texts for its codes 26 and 11, which the phone's package leaves out. */
const DAMAGE = /not a database|disk image is malformed|malformed database schema/

/** Also of what a database says of itself long after it was opened. */
export function isDamaged(error: unknown): boolean {
  // What stands around SQLite's error may quote the user's own words.
  const cause = error instanceof Error ? error.cause : undefined
  return cause === undefined ? DAMAGE.test(String(error)) : isDamaged(cause)
}

export class StorageError extends Error {
  override name = 'StorageError'
  readonly code: StorageErrorCode

  constructor(code: StorageErrorCode, cause?: unknown) {
    super(cause === undefined ? MESSAGE[code] : `${MESSAGE[code]} (${cause})`, { cause })
    this.code = code
  }
}
