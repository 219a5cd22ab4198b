export type NewerVersion = {
  /**
   * Whether the host has a newer version of the app than the running one. Files that the running
   * one hasn't loaded yet are then gone. False if the host can't be reached.
   */
  isAvailable(): Promise<boolean>
  /**
   * Called each time a script or dictionary of the app fails to load. Returns a function that
   * removes the listener.
   */
  onMissingPart(listener: () => void): () => void
}
