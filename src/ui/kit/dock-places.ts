// Where the tabs and the mini player float over a page, from the bottom of the screen.

export const TABS_PLACE = { bottom: 24, height: 64 }
export const MINI_PLACE = { bottom: 98, height: 60 }
