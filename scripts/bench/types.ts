/** One result of `npm run bench`: what the app takes, compared with a bare baseline. */
export type BenchRow = {
  name: string
  ours: number
  bare: number
  /** By default "ms". */
  unit?: 'ms' | 'frames' | 'MB'
  /** The target for `ours / bare`, which should stay below it. */
  maxRatio: number
}
