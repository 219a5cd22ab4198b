/** Top edge of the deck's dock with one row of pills, from the bottom of the screen. */
export const DECK_DOCK = 156

/** Bottom edge of the dock, from the bottom of the screen. */
export const DECK_BOTTOM = 22

/** Bottom edges of the pill that collapses the transcript, and of what is shown above it. */
export const FOLD_PILL = DECK_DOCK + 10
export const ABOVE_FOLD_PILL = FOLD_PILL + 38 + 8
