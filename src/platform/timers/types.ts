export type Timers = {
  /** False while timers stand still until the app is in front again. */
  running(): boolean
}
