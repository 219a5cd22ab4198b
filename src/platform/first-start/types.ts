/**
 * Whether the app has stored nothing on this device yet. Call it before anything creates storage.
 */
export type IsFirstStart = () => Promise<boolean>
