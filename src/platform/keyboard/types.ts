/** The phone's own keyboards, as far as they type Japanese. */
export type SystemKeyboard = {
  /** Whether there is a Japanese one. */
  hasJapaneseKeyboard(): Promise<boolean>
  /** Asks for it in a text field, which has just got the focus. The field is given by its tag. */
  preferJapaneseKeyboard(field: number): void
  /** Opens the phone's own page on which keyboards are added. Null where the app can't. */
  openSettings: (() => void) | null
}
