import type { ShadowPhase, TakeRow } from '@/study/shadow/rules'

/** The takes last seen, and those that are on their way in or out. */
export type Arrivals = {
  line: string
  rows: readonly TakeRow[]
  /** The key of the take that was just recorded. */
  landing: string | null
  /** The takes that had to make room for it. */
  leaving: readonly TakeRow[]
}

type Seen = { line: string; phase: ShadowPhase; rows: readonly TakeRow[] }

export const arrivedAt = ({ line, rows }: Seen): Arrivals => ({
  line,
  rows,
  landing: null,
  leaving: [],
})

const hasKey = (rows: readonly TakeRow[], key: string) => rows.some(row => row.key === key)

/** The same object while there is no other line and no other take. */
export function nextArrivals(before: Arrivals, now: Seen): Arrivals {
  const { line, phase, rows } = now
  if (line !== before.line) return arrivedAt(now)
  const isSame =
    rows.length === before.rows.length && rows.every(({ key }, i) => key === before.rows[i]!.key)
  if (isSame) return before

  const added = rows.filter(({ key }) => !hasKey(before.rows, key))
  // Those that were kept earlier are read from the disk, and are simply there.
  const isRecorded = phase === 'mine' && added.length === 1 && added[0] === rows.at(-1)
  if (!isRecorded) return { ...before, rows }
  const gone = before.rows.filter(({ key }) => !hasKey(rows, key))
  return { line, rows, landing: added[0]!.key, leaving: [...before.leaving, ...gone] }
}

export const withoutLeft = (arrivals: Arrivals, key: string): Arrivals => ({
  ...arrivals,
  leaving: arrivals.leaving.filter(row => row.key !== key),
})
