import { H01 } from './H01'

/** H01 in the light theme. */
export const H68 = H01
