export type Network = {
  /**
   * Whether the device is online by Wi-Fi or cable, which as a rule costs nothing by the byte.
   * Null when it is offline or when that can't be told.
   */
  onWifi(): Promise<boolean | null>
  isOffline(): Promise<boolean>
  /**
   * Calls back each time the device is online again, or comes to Wi-Fi from a mobile network. Returns
   * the way to stop.
   */
  onReturn(listener: () => void): () => void
}
