import { table } from '../rows'
import { shareCard } from './H44'

/** The card of a second line. */
export const H45 = table(() => shareCard('H46c'))
