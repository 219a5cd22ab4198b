export type NewerVersion = {
  /**
   * Whether the app's host has another version by now than the one that runs. What that one has yet
   * to fetch is gone then. False where the host can't be asked.
   */
  isThere(): Promise<boolean>
  /** Calls back each time a script or a dictionary of the app doesn't arrive. Returns the way to stop. */
  onMissingPart(listener: () => void): () => void
}
