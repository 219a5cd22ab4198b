/** One result of `npm run bench`: what the app takes, compared with a bare baseline. */
export type BenchRow = {
  name: string
  ours: number
  bare: number
  unit: 'ms' | 'frames' | 'MB'
  ratio: number
  /** The target: the ratio should stay below it. */
  maxRatio: number
}
