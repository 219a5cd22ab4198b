import { H51 } from './H51'

/** The result of an OPML import. */
export const H51b = H51
