import { H55 } from './H55'

/** H55 with automatic captions. */
export const H55b = H55
