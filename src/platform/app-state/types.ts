/** Adds a listener. Returns a function that removes it. */
export type AddListener = (listener: () => void) => () => void

export type AppState = {
  /** Called each time the app comes to the foreground. */
  onFront: AddListener
  /**
   * Called each time it goes to the background, and in a browser also before the page is closed or
   * reloaded.
   */
  onAway: AddListener
  isAway(): boolean
  /** Whether view updates are held back in the background, and applied at once on return. */
  drawsOnReturn: boolean
}
