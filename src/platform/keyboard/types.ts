/** The phone's own keyboard, as far as it types Japanese. */
export type SystemKeyboard = {
  /** Whether there is a Japanese one. */
  hasJapaneseKeyboard(): Promise<boolean>
  /** Asks for it in the text fields of the app, until told otherwise. */
  preferJapaneseKeyboard(isPreferred: boolean): void
}
