import { SRC } from '@/core/state/demo-ids'

/** The subscriptions tab. */
export type SubsFigures = {
  /** More than the sources that the demo world has. */
  total: number
  refreshedLabel: string
  /** Signed out, nothing is refreshed. */
  stoppedLabel: string
  /** Keys of sources. */
  order: string[]
}

export const SUBS: SubsFigures = {
  total: 41,
  refreshedLabel: '3 分钟前刷新',
  stoppedLabel: '停在 10月25日 21:40',
  order: [SRC.yurutto, SRC.yui, SRC.kurashi, SRC.news5, SRC.tonari, SRC.kansaiken, SRC.shitamachi],
}
