/** One figure of `npm run bench`: what the app takes for something, beside the bare thing. */
export type BenchRow = {
  name: string
  ours: number
  bare: number
  unit: 'ms' | 'frames' | 'MB'
  ratio: number
  /** The ratio that we want to stay below. */
  aim: number
}
