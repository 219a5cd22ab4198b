/** The typewriter is finished, but not offered to users yet. */
export const TYPEWRITER_ON: boolean = false
