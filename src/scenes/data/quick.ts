import { ITEM } from '@/core/state/demo-ids'
import { type HitSpec, P } from '../demo-hits'
import { type PointSummary, sum } from './point-books'

export type QuickQueueCard = PointSummary & {
  /** Number of the line that the card shows. */
  cue: number
  state: 'known' | 'saved' | 'skipped' | 'todo'
}

/** A round of quick review. */
export type QuickQueue = {
  itemKey: string
  /** The last line that was heard or read, which limits the round. */
  upToCue: number
  queue: QuickQueueCard[]
  /** Index of the card that is shown first. */
  current: number
  etaLabel: string
  result: {
    done: number
    known: number
    saved: number
    skipped: number
    elapsedSec: number
    savedPoints: PointSummary[]
    savedCues: number[]
  }
}

const card = (
  point: HitSpec,
  cues: number[],
  cue: number,
  state: QuickQueueCard['state'] = 'todo',
): QuickQueueCard => ({ ...sum(point, cues), cue, state })

export const QUICK: QuickQueue = {
  itemKey: ITEM.ep128,
  upToCue: 86,
  current: 6,
  etaLabel: '约 3 分钟',
  queue: [
    card(P.honma, [51], 51, 'known'),
    card(P.n, [53, 59, 83, 86], 53, 'known'),
    card(P.yade, [55, 63], 55, 'saved'),
    card(P.jan, [60, 82], 60, 'skipped'),
    card(P.meccha, [82, 86], 82, 'known'),
    card(P.nNodewa, [68], 68, 'skipped'),
    card(P.nen, [63, 75, 81, 86], 81),
    card(P.ja, [68], 68),
    card(P.yanen, [57, 61, 67, 77], 57),
    card(P.teru, [70, 81], 81),
    card(P.maji, [56], 56),
    card(P.ya, [53, 59, 61, 83], 53),
    card(P.toku, [86], 86),
    card(P.akan, [55], 55),
    card(P.chau, [84], 84),
    card(P.shaanai, [67], 67),
    card(P.teta, [65], 65),
    card(P.yaro, [67], 67),
  ],
  result: {
    done: 18,
    known: 9,
    saved: 3,
    skipped: 6,
    elapsedSec: 192,
    savedPoints: [sum(P.yade, [55, 63]), sum(P.chau, [84]), sum(P.toku, [86])],
    savedCues: [55, 84, 86],
  },
}

const NOT_DONE: QuickQueue['result'] = {
  done: 0,
  known: 0,
  saved: 0,
  skipped: 0,
  elapsedSec: 0,
  savedPoints: [],
  savedCues: [],
}

export const QUICK_MORE: QuickQueue[] = [
  {
    itemKey: ITEM.sento,
    upToCue: 2,
    current: 0,
    etaLabel: '约 1 分钟',
    queue: [
      { ...card(P.n2, [2], 2), mean: '「の」说快了变成「ん」' },
      card(P.teru, [1], 1),
      card(P.chau, [2], 2),
      card(P.meccha, [1], 1),
    ],
    result: NOT_DONE,
  },
  {
    itemKey: ITEM.tokyoWeek,
    upToCue: 58,
    current: 1,
    etaLabel: '约 1 分钟',
    queue: [
      card(P.meccha, [58], 58, 'known'),
      { ...card(P.chatte, [58], 58), written: 'てしまって' },
      card(P.n2, [58], 58),
    ],
    result: NOT_DONE,
  },
]
