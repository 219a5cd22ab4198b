export type Fonts = {
  /** Makes the app's own faces known by their names. Texts may be drawn before. */
  register(): void
  /** Fetches letters before the welcome is drawn, whose rows would change with them. */
  fetchFirst(): void
  /** Has languages be drawn by their own names also where the system has no font for them. */
  registerNames(): void
  /** Calls back once no text waits for its face, drawn in another one meanwhile. */
  onceArrived(callback: () => void): void
}
