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

export class StorageError extends Error {
  override name = 'StorageError'
  readonly code: StorageErrorCode

  constructor(code: StorageErrorCode, cause?: unknown) {
    super(cause === undefined ? MESSAGE[code] : `${MESSAGE[code]} (${cause})`, { cause })
    this.code = code
  }
}
