import { H51 } from './H51'

/** The same page after an OPML import. */
export const H51b = H51
