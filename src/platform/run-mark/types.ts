/** A short text that outlives the app however it ends, written and removed at once. */
export type RunMark = {
  read(): string | null
  write(text: string): void
  remove(): void
}
