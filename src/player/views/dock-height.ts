/** From the bottom of the screen to the top of the listen dock. */
export const DOCK_HEIGHT = 183

/** Where toasts stand over the listen view. */
export const ABOVE_LISTEN_DOCK = DOCK_HEIGHT + 13
