/** Notification about the app's work, in the interface language. */
export type WorkNotificationText = {
  /** Name of this kind of notification in Android's settings. */
  kind: string
  title: string
  text: string
}

/**
 * Keeps the app working in the background and with the screen off, for as long as a notification
 * shows what the user is waiting for.
 */
export type WorkNotification = {
  /**
   * Shows the notification, or replaces it. Android allows the first one only while the app is in
   * the foreground; if it refuses, nothing changes.
   */
  show(content: WorkNotificationText): void
  end(): void
}
