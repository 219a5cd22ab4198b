import { table } from '../rows'
import { shareCard } from './H44'

/** A share card written by the user. */
export const H47 = table(() => shareCard('H46'))
