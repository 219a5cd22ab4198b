import { expect, it, vi } from 'vitest'
import type { StudyCue } from '@/analysis/item-study'
import { saveLine, saveWord } from '@/core/db/accessors/saved'
import { db } from '@/core/db/open'
import type { SavedLine, SavedWord } from '@/core/db/saved-records'
import { findSavedLines } from './find-saved'

vi.mock('@/core/db/open')

const cue = (begin: number, text: string) => ({ begin, text }) as StudyCue

/** The episode as it is now, with a different intro. */
const cues = [
  cue(0, '新しい挨拶です。'),
  cue(4000, 'はい。'),
  cue(8000, '京都に行ってきました。'),
  cue(12_000, '駅で友達に会いました。'),
  cue(400_000, '最後のお便りです。'),
  cue(500_000, '京都に行ってきました。'),
]

it.each([
  ['that is now spoken later', '京都に行ってきました。', 5000, 2],
  ['by its time if the text has changed', '京都へ行って来ました。', 8000, 2],
  ['by its time if the text is short and frequent', 'はい。', 12_000, 3],
  ['by its time if the same text occurs only much later', '最後のお便りです。', 12_100, 3],
  ['by its time if its text is unknown', null, 12_200, 3],
])('finds a saved line %s', (_, text, startMs, index) => {
  const key = `ep:${startMs}`
  if (text) saveLine(db, key, 'ep', startMs, { startMs, text, analysis: {} } as SavedLine)
  expect(findSavedLines('ep', cues, [startMs])).toEqual([index])
})

it('finds the line of a saved word', () => {
  const sentence = '駅で友達に会いました。'
  saveWord(db, { id: 'w', episodeId: 'ep', ms: 7000.4, sentence } as SavedWord)
  expect(findSavedLines('ep', cues, [7000])).toEqual([3])
})
