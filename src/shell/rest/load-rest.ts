import type { LaterScript } from '../later-script'
import * as all from './rest'

export type Rest = typeof all

const come = Promise.resolve(all)

export const rest: LaterScript<Rest> = { now: () => all, load: () => come, come }
