const MIN_LINES = 3
const MAX_LINES = 12
const REACH_MS = 45_000

/** Returns the lines that come next: those of the next 45 s, and a few in any case. */
export function aheadIndexes(lines: readonly { begin: number }[], current: number): number[] {
  const currentLine = lines[current]
  if (!currentLine) return []
  const coming = lines.slice(current + 1, current + 1 + MAX_LINES)
  const isNear = ({ begin }: { begin: number }, i: number) =>
    i < MIN_LINES || begin - currentLine.begin <= REACH_MS
  const end = coming.findIndex((line, i) => !isNear(line, i))
  return coming.slice(0, end < 0 ? undefined : end).map((_, i) => current + 1 + i)
}

/** Works through a list that can be replaced at any time. `run` returns null to skip an item. */
export function createAheadQueue(run: (index: number) => Promise<unknown> | null, parallel = 2) {
  let waiting: readonly number[] = []
  let next = 0
  let running = 0

  function go() {
    while (running < parallel && next < waiting.length) {
      const work = run(waiting[next++]!)
      if (!work) continue
      running++
      work.finally(() => {
        running--
        go()
      })
    }
  }

  return {
    reset(indexes: readonly number[]) {
      waiting = indexes
      next = 0
      go()
    },
    clear() {
      waiting = []
    },
  }
}
