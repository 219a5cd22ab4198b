import { DAY_MS } from '@/core/day'

/** Number of newest items used to find out how often a feed publishes. */
const SAMPLE_SIZE = 12

/** Labels by the maximum number of days between two items. */
const RHYTHMS: [days: number, label: (unit: CadenceUnit) => string][] = [
  [1.5, unit => `每天一${unit}`],
  [2.8, unit => `每周三${unit}`],
  [4.5, unit => `每周两${unit}`],
  [9, unit => `每周一${unit}`],
  [18, unit => `每两周一${unit}`],
  [45, unit => `每月一${unit}`],
]

export type CadenceUnit = '期' | '篇' | '个'

/** How often a feed publishes: "每周一期". Empty if there are too few dates. */
export function cadenceOf(times: readonly (number | undefined)[], unit: CadenceUnit): string {
  const newest = times
    .filter(time => time !== undefined)
    .sort((a, b) => b - a)
    .slice(0, SAMPLE_SIZE)
  if (newest.length < 3) return ''
  const gaps = newest.slice(1).map((time, i) => (newest[i]! - time) / DAY_MS)
  const median = gaps.sort((a, b) => a - b)[Math.floor(gaps.length / 2)]!
  const rhythm = RHYTHMS.find(([days]) => median <= days)
  return rhythm ? rhythm[1](unit) : '不定期'
}
