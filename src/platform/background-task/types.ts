// Work that the system allows now and then while the app is in the background.

export type BackgroundTasks = {
  /**
   * Defines a task. `run` resolves to whether it succeeded. Android may start the app without any
   * screen for it, so the app's entry file must import the module that calls this.
   */
  define(name: string, run: () => Promise<boolean>): void
  /**
   * Schedules the task, at most once every `minIntervalMin` minutes, and also after later starts of
   * the app. Does nothing if the task is already registered.
   */
  register(name: string, minIntervalMin: number): Promise<void>
}
