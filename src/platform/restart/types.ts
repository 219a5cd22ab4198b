/** Restarts the app. A browser stays on the current page, unless `from` is "home". */
export type Restart = (from?: 'home') => void
