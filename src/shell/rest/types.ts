/** What `rest.ts` exports. */
export type Rest = typeof import('./rest')

export type RestLoader = {
  /** Null until it has come. */
  now(): Rest | null
  /** Has it come, if it doesn't yet. Fails without a network; the next call tries again. */
  load(): Promise<Rest>
  come: Promise<Rest>
}
