import type { SavedLine } from '@/core/db/saved-records'
import { ITEM } from '@/core/state/demo-ids'
import { analysisOf } from '@/ui/transcript/saved-analysis'
import { clock, fixtureErrors } from '../fixture-builders'
import { STUDY_EP57 } from '../studies/ep57'
import { STUDY_EP128 } from '../studies/ep128'
import { STUDY_SENTO } from '../studies/sento'
import { STUDY_SHITAMACHI_2 } from '../studies/shitamachi-2'
import type { DemoStudy } from '../studies/study'
import { savedFrom } from './saved-from'

export type DemoSavedLine = SavedLine & {
  /** Day label of a line that the user has looked at since saving it. */
  savedAtLabel?: string
}

type More = Pick<DemoSavedLine, 'key' | 'savedAt' | 'seenAt' | 'savedAtLabel'>

function line({ itemKey, cues }: DemoStudy, index: number, more: More): DemoSavedLine[] {
  const cue = cues.find(cue => cue.index === index)
  if (!cue) {
    fixtureErrors.push(`假数据：没有第 ${index} 句`)
    return []
  }
  const source = savedFrom(itemKey)
  return [
    {
      v: 1,
      source,
      startMs: cue.begin,
      endMs: cue.end,
      ...(source.kind === 'article' ? { sentence: index } : { index }),
      text: cue.text,
      analysis: analysisOf(cue),
      ...(cue.zh && { zh: cue.zh }),
      ...more,
    },
  ]
}

/** Creates a saved moment of an item that had no transcript yet. */
const moment = (itemKey: string, ms: number, more: More): DemoSavedLine => ({
  v: 1,
  source: savedFrom(itemKey),
  startMs: ms,
  endMs: ms,
  text: '',
  analysis: analysisOf({
    index: 0,
    begin: ms,
    end: ms,
    text: '',
    analysis: { blocks: [], hits: [], styles: [], subtext: [] },
  }),
  ...more,
})

const SEEN_BEFORE = { seenAt: '2025-10-23T08:00:00+09:00', savedAtLabel: '3 天前' }

/** New lines first, newest on top, then those that the user has looked at. */
export const SAVED_LINES: DemoSavedLine[] = [
  ...line(STUDY_EP128, 86, { key: 'line-ep128-086', savedAt: '2025-10-25T08:20:00+09:00' }),
  ...line(STUDY_EP128, 55, { key: 'line-ep128-055', savedAt: '2025-10-25T08:19:00+09:00' }),
  ...line(STUDY_EP128, 84, { key: 'line-ep128-084', savedAt: '2025-10-25T08:18:00+09:00' }),
  ...line(STUDY_EP57, 142, { key: 'line-ep57-142', savedAt: '2025-10-24T21:40:00+09:00' }),
  ...line(STUDY_SENTO, 1, { key: 'line-sento-01', savedAt: '2025-10-24T21:30:00+09:00' }),
  moment(ITEM.ep129, clock('4:12'), {
    key: 'line-ep129-0412',
    savedAt: '2025-10-24T20:10:00+09:00',
  }),
  ...line(STUDY_SHITAMACHI_2, 168, {
    key: 'line-shitamachi2-168',
    savedAt: '2025-10-24T21:20:00+09:00',
    seenAt: '2025-10-24T22:00:00+09:00',
    savedAtLabel: '昨天',
  }),
  ...line(STUDY_EP128, 77, {
    key: 'line-ep128-077',
    savedAt: '2025-10-22T08:10:00+09:00',
    ...SEEN_BEFORE,
  }),
  ...line(STUDY_EP128, 73, {
    key: 'line-ep128-073',
    savedAt: '2025-10-22T08:08:00+09:00',
    ...SEEN_BEFORE,
  }),
  ...line(STUDY_EP128, 67, {
    key: 'line-ep128-067',
    savedAt: '2025-10-22T08:05:00+09:00',
    ...SEEN_BEFORE,
  }),
]
