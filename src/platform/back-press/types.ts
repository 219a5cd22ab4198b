export type BackPress = {
  /**
   * Listens for Android's back button, and in a browser for Escape and the browser's own back. The
   * newest listener is called first; one that returns true has handled the press. If none does, the
   * system's default applies. Returns a function that removes the listener.
   */
  listen(listener: () => boolean): () => void
  /**
   * Sets the listener that leaves the current page, which is called last. The browser's own back
   * doesn't call it, because it leaves the page by itself.
   */
  listenForPage(listener: () => boolean): () => void
  /**
   * Call this from a modal's `onRequestClose`: while a modal is open, Android reports the back
   * button only to that modal.
   */
  pressedInModal(): void
}
