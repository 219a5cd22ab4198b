export type ThumbHash = {
  /**
   * Returns the ThumbHash of the picture at a URL, which is a few bytes long
   * (https://evanw.github.io/thumbhash). Rejects if the picture can't be loaded or read.
   */
  of(url: string): Promise<Uint8Array>
}
