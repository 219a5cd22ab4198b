export type ScriptErrors = {
  /** Hears of every error that nobody caught, before the system deals with it. */
  listen(listener: (isFatal: boolean) => void): void
}
