/** Begins the app anew: at the page on show where the system knows it, or at its first one. */
export type Restart = (from?: 'home') => void
