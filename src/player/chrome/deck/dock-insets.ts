/** From the bottom of the screen to the top of the deck's dock with one row of pills. */
export const DECK_DOCK = 156

/** From the bottom of the screen to that of the dock. */
export const DECK_BOTTOM = 22

/** From the bottom of the screen to the pill that folds the transcript, and to what stands above. */
export const FOLD_PILL = DECK_DOCK + 10
export const ABOVE_FOLD_PILL = FOLD_PILL + 38 + 8
