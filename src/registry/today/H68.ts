import { H01 } from './H01'

/** The same page in the light theme. */
export const H68 = H01
