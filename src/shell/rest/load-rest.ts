import * as all from './rest'
import type { RestLoader } from './types'

const come = Promise.resolve(all)

export const rest: RestLoader = { now: () => all, load: () => come, come }
