export type Headphones = {
  /** Tells when they are taken off or lose touch, and all around would hear what plays on. */
  onUnplugged(listener: () => void): void
}
