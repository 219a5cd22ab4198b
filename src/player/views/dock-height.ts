/** Top edge of the listen view's dock, from the bottom of the screen. */
export const DOCK_HEIGHT = 183

/** Bottom edge of the toasts in the listen view. */
export const ABOVE_LISTEN_DOCK = DOCK_HEIGHT + 13
