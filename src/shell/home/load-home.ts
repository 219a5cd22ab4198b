import type { LaterScript } from '../later-script'
import * as all from './home'

export type Home = typeof all

const come = Promise.resolve(all)

export const home: LaterScript<Home> = { now: () => all, load: () => come, come }
