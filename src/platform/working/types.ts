/** What the system tells the user of the app's work, in the interface language. */
export type WorkNotice = {
  /** How the phone's settings call such notices. */
  kind: string
  title: string
  text: string
}

/**
 * Has the app go on with what the user waits for behind other apps and with a dark screen, for as
 * long as a notice tells of it.
 */
export type Working = {
  /**
   * Takes the place of the notice before. The system lets the first one come only while the app is in
   * front; where it refuses, nothing changes.
   */
  show(notice: WorkNotice): void
  end(): void
}
