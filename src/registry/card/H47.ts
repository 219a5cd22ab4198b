import { table } from '../rows'
import { shareCard } from './H44'

/** A card that the user has written. */
export const H47 = table(() => shareCard('H46'))
