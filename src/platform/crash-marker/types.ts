/** A short text that survives any end of the app. Written and removed synchronously. */
export type CrashMarker = {
  read(): string | null
  write(text: string): void
  remove(): void
}
