export type Network = {
  /**
   * Whether the device is online by Wi-Fi or cable, which usually isn't charged by volume. Null if
   * it is offline or the type is unknown.
   */
  onWifi(): Promise<boolean | null>
  isOffline(): Promise<boolean>
  /**
   * Called each time the device is online again, or switches from a mobile network to Wi-Fi.
   * Returns a function that removes the listener.
   */
  onReturn(listener: () => void): () => void
}
