/** One line of the output of `npm run japanese`. */
export type Figure = {
  /** What is counted, such as "lines with every reading as reviewed". */
  name: string
  right: number
  of: number
  /** Descriptions of what is wrong, for the person who checks it. */
  wrong: string[]
}
