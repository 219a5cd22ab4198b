/** One line of what `npm run japanese` prints. */
export type Figure = {
  /** What is counted, such as "lines with every reading as reviewed". */
  name: string
  right: number
  of: number
  /** What is wrong, in words for whoever has to look at it. */
  wrong: string[]
}
