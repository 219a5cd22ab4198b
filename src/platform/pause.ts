/** Resolves after so long; without a time, as soon as the screen has had its turn. */
export const pause = (ms?: number): Promise<void> => new Promise(resolve => setTimeout(resolve, ms))
