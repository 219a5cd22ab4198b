export type ThumbHash = {
  /**
   * The picture at an address, boiled down to the few bytes of its ThumbHash
   * (https://evanw.github.io/thumbhash). Rejects when it can't be loaded or read.
   */
  of(url: string): Promise<Uint8Array>
}
