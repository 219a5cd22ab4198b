export type Timers = {
  /** False while timers stand still until the app is in front again. */
  running(): boolean
  /** Tells each time that they come to a stand. */
  onStandstill(listener: () => void): void
}
