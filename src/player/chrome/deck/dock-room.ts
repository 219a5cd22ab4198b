/** From the bottom of the screen to the top of the deck's dock with one row of pills. */
export const DECK_DOCK = 156
