/** Short vibrations. A phone without them, or with touch feedback off, stays still. */
export type Haptics = {
  impactLight(): void
  impactError(): void
}
