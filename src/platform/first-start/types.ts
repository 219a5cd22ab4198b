/** Whether the app has kept nothing on this device yet. To be asked before anything else is opened. */
export type IsFirstStart = () => Promise<boolean>
