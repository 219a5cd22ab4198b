export type Fonts = {
  /** Makes the app's own faces known by their names. Texts may be drawn before. */
  register(): void
  /** Calls back once no text waits for its face, drawn in another one meanwhile. */
  onceArrived(callback: () => void): void
}
