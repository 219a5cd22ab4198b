export type Memory = {
  /** How many bytes the app holds, as far as that can be told. */
  footprint(): number | null
  /** Tells when the system runs out of it. Returns its removal. */
  onWarning(listener: () => void): () => void
  /** Has the app told so, though there is enough. False where nothing ever tells. */
  simulateWarning(): Promise<boolean>
}
