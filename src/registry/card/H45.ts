import { shareCard } from './H44'

/** The card of a second line. */
export const H45 = () => shareCard('H46c')
