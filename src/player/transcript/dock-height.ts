/** From the bottom of the screen to the top of the transcript's own dock. */
export const TRANSCRIPT_DOCK = 107

/** Where toasts stand over it. */
export const ABOVE_TRANSCRIPT_DOCK = TRANSCRIPT_DOCK + 13
