export type Clipboard = {
  /**
   * Resolves to the clipboard's text ("" if there is none), or null if the user or the system
   * refused.
   */
  read(): Promise<string | null>
  /** Resolves to whether the text was copied. */
  write(text: string): Promise<boolean>
}
