// Notices that the app itself posts to the system; nothing is pushed from a server.

/** `unsupported`: this browser has no notifications, or none for a page that isn't installed. */
export type NoticePermission = 'granted' | 'askable' | 'denied' | 'unsupported'

export type Notice = {
  /** A later notice with the same id takes the place of the earlier one. */
  id: string
  channelId: string
  title: string
  body: string
  /** Comes back with the tap. */
  data: Record<string, string>
}

export type NoticeTap = {
  id: string
  /** When the notice was posted, in ms since the epoch. */
  date: number
  data: unknown
}

export type Notifications = {
  permission(): Promise<NoticePermission>
  /** Asks the user where the system still allows it. */
  requestPermission(): Promise<NoticePermission>
  /**
   * A channel is a kind of notice that the user can switch off in the phone's settings. It must
   * exist before a notice is posted on it; making it again only renames it.
   */
  makeChannel(id: string, name: string): Promise<void>
  post(notice: Notice): Promise<void>
  /** Takes a posted notice away; none there is no error. */
  dismiss(id: string): Promise<void>
  /**
   * Hears every tap once, also the one that opened the app before anybody listened. There is one
   * listener at a time; the returned function removes it.
   */
  onTap(listener: (tap: NoticeTap) => void): () => void
}
