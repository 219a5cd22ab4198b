/** Files that come with the app. */
export type Assets = {
  /** `asset` is what `require` gives for the file. */
  readBytes(asset: number): Promise<Uint8Array<ArrayBuffer>>
  /** Made by the system: on phones a decoder in script takes seconds for a dictionary. */
  readText(asset: number): Promise<string>
  /** Has it at hand before it is read: a browser would fetch it only then. */
  fetchAhead(asset: number): Promise<void>
}
