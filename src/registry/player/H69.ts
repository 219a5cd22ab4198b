import { H22 } from './H22'

/** H22 in the light theme. */
export const H69 = H22
