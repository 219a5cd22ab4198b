/** Resolves after so long; without a time, as soon as the screen has had its turn. */
export type Pause = (ms?: number) => Promise<void>
