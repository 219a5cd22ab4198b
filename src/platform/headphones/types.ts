export type Headphones = {
  /**
   * Tells when they are taken off or lose touch, and all around would hear what plays on. Returns
   * its removal.
   */
  onUnplugged(listener: () => void): () => void
}
