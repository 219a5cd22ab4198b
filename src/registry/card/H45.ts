import { table } from '../rows'
import { shareCard } from './H44'

/** The share card of another saved line. */
export const H45 = table(() => shareCard('H46c'))
