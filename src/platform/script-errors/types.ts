export type ScriptErrors = {
  /** Hears of every error that nobody caught, before the system deals with it. */
  listen(listener: (isFatal: boolean) => void): void
  /** Has the app go on after those of them that are settled. The system would end it on a phone. */
  settle(isSettled: (error: unknown) => boolean): void
}
