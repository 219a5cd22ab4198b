/** Files that come with the app. */
export type Assets = {
  /** `asset` is what `require` gives for the file. */
  readBytes(asset: number): Promise<Uint8Array<ArrayBuffer>>
  /** Has it at hand before it is read: a browser would fetch it only then. */
  fetchAhead(asset: number): Promise<void>
}
