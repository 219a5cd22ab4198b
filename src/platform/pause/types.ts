/** Sleeps for `ms`. Without it, only yields, so that the screen can update. */
export type Pause = (ms?: number) => Promise<void>
