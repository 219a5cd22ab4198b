// The browser's stores belong to one tab at a time: two copies of the database in two tabs
// would overwrite each other. The phone runs one app anyway.

export type OneTab = {
  /**
   * Resolves once this is the only open app, and holds that until it closes. `onWaiting` is
   * called when another tab has it open. Rejects with `NotSecurePage` where the browser keeps
   * its storage features from the page.
   */
  claim(onWaiting: () => void): Promise<void>
  /**
   * Asks the tab that has the app open to let go of it, so that the claim of this one resolves.
   * A tab that can't answer or can't save keeps the app.
   */
  askForIt(): void
  /** What has to be kept before this tab lets go. It then waits as the other one did. */
  beforeLettingGo(save: () => Promise<void>): void
}

/** The page came over plain http from another machine. */
export class NotSecurePage extends Error {
  override name = 'NotSecurePage'
}
