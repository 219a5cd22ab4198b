import { SRC } from '@/core/state/demo-ids'

/** The subscriptions tab. */
export type SubsFigures = {
  /** Number of all subscriptions, of which the demo data contains only some. */
  total: number
  refreshedLabel: string
  /** Shown when signed out, because nothing is refreshed then. */
  stoppedLabel: string
  /** Source keys in display order. */
  order: string[]
}

export const SUBS: SubsFigures = {
  total: 41,
  refreshedLabel: '3 分钟前刷新',
  stoppedLabel: '停在 10月25日 21:40',
  order: [SRC.yurutto, SRC.yui, SRC.kurashi, SRC.news5, SRC.tonari, SRC.kansaiken, SRC.shitamachi],
}
