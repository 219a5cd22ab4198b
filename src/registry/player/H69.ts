import { H22 } from './H22'

/** The same state in the light theme. */
export const H69 = H22
