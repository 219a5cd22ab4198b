/** How the user types Japanese, and what changes it. */
export type KeyboardChoice = {
  /** The phone has a Japanese keyboard of its own. */
  hasJa: boolean
  /** It is the one in use. */
  system: boolean
  toggle(): void
}
