// Files that come in from the system's file picker and go out through its share sheet.

export type PickedFile = {
  /** The app's own copy, in the cache folder; whoever picked it moves or removes it. */
  uri: string
  /** As the user knows it, ending included. */
  name: string
  /** In bytes. */
  size: number
}

export type PickOptions = {
  /** Media types such as "audio/*"; any file without them. */
  types?: string[]
  multiple?: boolean
  /** The user has chosen. The copying that follows takes long with a film. */
  onChosen?(): void
}

export type Documents = {
  /** Null when the user cancels. A browser opens its picker only during a tap. */
  pick(options?: PickOptions): Promise<PickedFile[] | null>
  /**
   * Hands a file of the app to the user under its own name, through the share sheet or, in a
   * browser without one, as a download. False when the user cancels, or nobody tells what became
   * of it.
   */
  share(path: string, mimeType?: string): Promise<boolean>
  /**
   * Does the same with a text. A browser without a share sheet puts it on the clipboard; phones don't
   * tell what became of it.
   */
  shareText(text: string): Promise<'shared' | 'cancelled' | 'copied' | 'unknown'>
}
