/** Whether the user types Japanese on the phone's keyboard or the in-app one. */
export type KeyboardChoice = {
  /** Whether the phone has a Japanese keyboard. */
  hasJa: boolean
  /** Whether the phone's keyboard is in use. */
  system: boolean
  toggle(): void
}
