/** Files bundled with the app. */
export type Assets = {
  /** `asset` is the number that `require` returns for the file. */
  readBytes(asset: number): Promise<Uint8Array<ArrayBuffer>>
  /** Decodes natively: on phones, a decoder in JavaScript takes seconds for a dictionary. */
  readText(asset: number): Promise<string>
  /** Downloads the file in advance. A browser would otherwise fetch it only when it is read. */
  fetchAhead(asset: number): Promise<void>
}
