// Content from other apps, received through the system's share sheet.

export type SharedContent = {
  text?: string
  /** URL of the shared page. */
  webUrl?: string
  title?: string
  /** Text that the user had selected on that page. */
  selection?: string
}

export type Shares = {
  /**
   * Reports everything that is shared, once, including what opened the app. Returns a function that
   * removes the listener.
   */
  listen(listener: (shared: SharedContent) => void): () => void
}
