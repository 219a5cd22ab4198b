/** Sleeps for `ms`. Without it, only yields, so that the screen can update. */
export type Sleep = (ms?: number) => Promise<void>
