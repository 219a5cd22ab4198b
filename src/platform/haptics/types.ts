/** Short vibrations. Does nothing on devices without them, or with touch feedback switched off. */
export type Haptics = {
  impactLight(): void
  impactError(): void
}
