export type Headphones = {
  /**
   * Called when headphones are unplugged or disconnected, before everyone around hears the sound.
   * Returns a function that removes the listener.
   */
  onUnplugged(listener: () => void): () => void
}
