import { lazyChunk } from '../lazy-chunk'

export type Home = typeof import('./home')

export const home = lazyChunk<Home>(() => import('./home'))
