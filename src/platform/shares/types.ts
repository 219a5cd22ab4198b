// What other apps hand over through the system's share sheet.

export type SharedContent = {
  text?: string
  /** The page that was shared. */
  webUrl?: string
  title?: string
  /** What the user had marked on that page. */
  selection?: string
}

export type Shares = {
  /**
   * Hears once of everything that is shared, also of what opened the app before anybody listened.
   * Returns the way to stop.
   */
  listen(listener: (shared: SharedContent) => void): () => void
}
