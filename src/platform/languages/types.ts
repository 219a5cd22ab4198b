export type Languages = {
  /**
   * Tells the tags of the languages that the user has chosen for the device, the first choice
   * first: at once, and again whenever they may have changed.
   */
  follow(listener: (tags: readonly string[]) => void): void
  /** Notes the language in which the app is shown, for a start that can't read the settings. */
  keepShown(lang: string): void
  lastShown(): string | null
}
