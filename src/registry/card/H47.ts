import { shareCard } from './H44'

/** A card that the user has written. */
export const H47 = () => shareCard('H46')
