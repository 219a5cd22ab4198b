// The browser's stores belong to one tab at a time: two copies of the database in two tabs
// would overwrite each other. The phone runs one app anyway.

export type OneTab = {
  /**
   * Resolves once this is the only open app, and holds that until it closes. `onWaiting` is
   * called when another tab has it open. Rejects with `NotSecurePage` where the browser keeps
   * its storage features from the page.
   */
  claim(onWaiting: () => void): Promise<void>
}

/** The page came over plain http from another machine. */
export class NotSecurePage extends Error {
  override name = 'NotSecurePage'
}
