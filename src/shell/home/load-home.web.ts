import { laterScript } from '../later-script'

export type Home = typeof import('./home')

export const home = laterScript<Home>(() => import('./home'))
