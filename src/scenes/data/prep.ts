import type { DbPrepTask } from '@/core/db/schema'
import { ITEM } from '@/core/state/demo-ids'
import { DEMO_NOW } from './now'

export type DemoPrep = Omit<DbPrepTask, 'elapsedSec'> & {
  etaLabel?: string
  /** Shown after the reason of a failure. */
  errorDetail?: string
  paused?: boolean
}

type Row = Pick<DemoPrep, 'itemKey' | 'kind' | 'step' | 'state' | 'progress'> & Partial<DemoPrep>

const task = (row: Row): DemoPrep => ({
  origin: 'auto',
  engine: null,
  model: null,
  durationSec: null,
  attempts: 1,
  errorCode: null,
  updatedAt: DEMO_NOW,
  ...row,
})

const done = (itemKey: string, kind: DemoPrep['kind'], durationSec: number | null = null) =>
  task({ itemKey, kind, step: 'done', state: 'done', progress: 100, durationSec })

export const PREP: DemoPrep[] = [
  task({
    itemKey: ITEM.ep131,
    kind: 'episode',
    step: 'download',
    state: 'running',
    progress: 42,
  }),
  task({ itemKey: ITEM.veranda, kind: 'article', step: 'fetch', state: 'running', progress: 0 }),
  task({
    itemKey: ITEM.news1025,
    kind: 'episode',
    step: 'transcribe',
    state: 'running',
    progress: 63,
    durationSec: 300,
  }),
  done(ITEM.tonari58, 'episode', 1450),
  done(ITEM.ep130, 'episode'),
  task({
    itemKey: ITEM.ep129,
    kind: 'episode',
    step: 'transcribe',
    state: 'running',
    progress: 63,
    engine: 'onDevice',
    durationSec: 1420,
    etaLabel: '约 3 分钟',
  }),
  task({
    itemKey: ITEM.ep126,
    kind: 'episode',
    step: 'download',
    state: 'failed',
    progress: 0,
    errorCode: 'no-space',
    errorDetail: '还差 1.2 GB',
  }),
  done(ITEM.ep57, 'episode'),
  done(ITEM.sento, 'article'),
  done(ITEM.benri, 'article'),
  done(ITEM.dokusho, 'article'),
  done(ITEM.members, 'article'),
  done(ITEM.shitamachi1, 'local-video'),
  done(ITEM.shitamachi2, 'local-video'),
]
