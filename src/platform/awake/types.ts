/** What has to go on although the app isn't in front. */
export type Busy = 'sound' | 'work'

export type Awake = {
  /**
   * For the next minutes, timers and the processor go on although the app isn't in front. Whoever
   * has something go on for longer says so again meanwhile, as often as they like.
   */
  stayAwake(busy?: Busy): void
  /** That is over. The phone gets its rest at once, unless something else goes on. */
  restFrom(busy: Busy): void
}
