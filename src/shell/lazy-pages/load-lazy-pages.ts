import type { LazyChunk } from '../lazy-chunk'
import * as all from './lazy-pages'

export type LazyPages = typeof all

const promise = Promise.resolve(all)

export const lazyPages: LazyChunk<LazyPages> = { now: () => all, load: () => promise, promise }
