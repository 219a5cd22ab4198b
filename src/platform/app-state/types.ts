/** Calls back until it is stopped by what it returns. */
export type Watch = (listener: () => void) => () => void

export type AppState = {
  /** Each time the app comes to the front. */
  onFront: Watch
  /** Each time it leaves the front, and in a browser before its page is closed or reloaded. */
  onAway: Watch
  isAway(): boolean
  /** Whether all that is drawn while the app is away is kept, and done at once when it comes back. */
  drawsOnReturn: boolean
}
