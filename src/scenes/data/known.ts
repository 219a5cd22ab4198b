import { P } from '../demo-hits'

/** A speech point or word that the user has marked as known. */
export type DemoKnown = { key: string; kind: 'point' | 'word'; at: string }

export const KNOWN: DemoKnown[] = [
  { key: P.shindoi.ruleId, kind: 'point', at: '2025-10-24T08:30:00+09:00' },
  { key: P.ten.ruleId, kind: 'point', at: '2025-10-24T09:00:00+09:00' },
]
