// Notifications that the app itself posts to the system. Nothing is pushed from a server.

/** `unsupported`: this browser has no notifications, or only for installed apps. */
export type NotificationAccess = 'granted' | 'askable' | 'denied' | 'unsupported'

export type AppNotification = {
  /** A later notification with the same id replaces the earlier one. */
  id: string
  channelId: string
  title: string
  body: string
  /** Returned with the tap. */
  data: Record<string, string>
}

export type NotificationTap = {
  id: string
  /** When the notification was posted, in ms since the epoch. */
  date: number
  data: unknown
}

export type Notifications = {
  permission(): Promise<NotificationAccess>
  /** Asks the user, if the system still allows that. */
  requestPermission(): Promise<NotificationAccess>
  /**
   * Creates a channel: a kind of notification that the user can switch off in Android's settings.
   * It must exist before a notification is posted on it. Calling this again only renames it.
   */
  makeChannel(id: string, name: string): Promise<void>
  post(notification: AppNotification): Promise<void>
  /** Removes a posted notification. Does nothing if it is gone. */
  dismiss(id: string): Promise<void>
  /**
   * Reports every tap once, including the one that opened the app. There is one listener at a time;
   * the returned function removes it.
   */
  onTap(listener: (tap: NotificationTap) => void): () => void
}
