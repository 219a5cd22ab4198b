export type AppWorker = {
  /** Has the browser keep the app, so that it starts without a network. A phone has it anyway. */
  keepApp(): Promise<void>
  /** Lets go of the covers that were seen, and the like: they tell what somebody listens to. */
  dropCovers(): Promise<void>
}
