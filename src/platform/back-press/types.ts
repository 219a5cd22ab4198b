export type BackPress = {
  /**
   * Hears the phone's back button, in the browser Escape and the browser's own back. The newest
   * listener is asked first; one that returns true has handled the press. If none did, the phone
   * or the browser does what it always does. Returns the function that ends the listening.
   */
  listen(listener: () => boolean): () => void
  /**
   * The same for what leaves the page on show, and is asked last. The browser's own back already
   * does that without asking.
   */
  listenForPage(listener: () => boolean): () => void
  /**
   * For the close request of a modal: as long as one is open, Android tells nobody else that the
   * back button was pressed.
   */
  pressedInModal(): void
}
