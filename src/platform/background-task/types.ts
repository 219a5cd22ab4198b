// Work that the system lets the app do now and then while it isn't in front.

export type BackgroundTasks = {
  /**
   * Names the work, whose true reports success. The phone may start the app for this alone and
   * load no screen, so that the app's entry file must import the module that calls this.
   */
  define(name: string, run: () => Promise<boolean>): void
  /**
   * Asks the system to run the task from now on, and after every later start of the app, at most
   * once every `minIntervalMin` minutes. Once registered, calling it again changes nothing.
   */
  register(name: string, minIntervalMin: number): Promise<void>
}
