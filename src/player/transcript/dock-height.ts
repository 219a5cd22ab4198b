/** Top edge of the transcript's dock, from the bottom of the screen. */
export const TRANSCRIPT_DOCK = 107

/** Bottom edge of the toasts in the transcript. */
export const ABOVE_TRANSCRIPT_DOCK = TRANSCRIPT_DOCK + 13
