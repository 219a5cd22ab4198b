export type Clipboard = {
  /** The text on the clipboard, "" without one; null when the user or the system refused. */
  read(): Promise<string | null>
  /** Whether the text is on the clipboard now. */
  write(text: string): Promise<boolean>
}
