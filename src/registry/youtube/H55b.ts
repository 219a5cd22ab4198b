import { H55 } from './H55'

/** The same page when the captions were recognised by a machine. */
export const H55b = H55
