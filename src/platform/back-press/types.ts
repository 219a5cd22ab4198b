export type BackPress = {
  /**
   * Hears the phone's back button, in the browser Escape. The newest listener is asked first; one
   * that returns true has handled the press. If none did, the phone does what it always does.
   * Returns the function that ends the listening.
   */
  listen(listener: () => boolean): () => void
  /**
   * For the close request of a modal: as long as one is open, Android tells nobody else that the
   * back button was pressed.
   */
  pressedInModal(): void
}
