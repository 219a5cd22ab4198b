/** Memory that a loaded model takes, as a multiple of the size of its files. */
const MEMORY_RATIO = 8

export type Computer = {
  processors: number
  /** Undefined in browsers that don't report it. */
  memoryGb: number | undefined
  isHandheld: boolean
}

/** Returns how many copies of a model can run in parallel, with memory left for everything else. */
export function modelsAtOnce(
  fileBytes: number,
  { processors, memoryGb = 4, isHandheld }: Computer,
): number {
  const share = isHandheld ? 1 / 8 : 1 / 4
  const capacity = (memoryGb * 1024 ** 3 * share) / (fileBytes * MEMORY_RATIO)
  // Phones close a page that takes more than its share, so round down.
  const fitting = isHandheld ? Math.floor(capacity) : Math.round(capacity)
  return Math.max(1, Math.min(fitting, Math.floor(processors / 2)))
}
