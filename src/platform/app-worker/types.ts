export type AppWorker = {
  /**
   * Has the browser keep the app, so that it starts without a network, and for who `studies` also the
   * letters of any line. A phone has it all anyway.
   */
  keepApp(studies: boolean): Promise<void>
  /** Lets go of the covers that were seen, and the like: they tell what somebody listens to. */
  dropCovers(): Promise<void>
}
