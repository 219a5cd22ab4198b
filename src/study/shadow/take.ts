/** A kept recording of the user saying a line. */
export type Take = {
  key: string
  /** All takes of one line share it. */
  sentence?: string
  /** Its name in the owner's folder. */
  file: string
  /** In ms since the epoch. */
  recordedAt: number
  /** What counts of it; the file may go on. */
  durationMs: number
  /** How loud it is, from 0 to 1, a value for each step of the meter. */
  levels?: readonly number[]
  /** Where it can be played from. */
  uri: string
}
