import { expect, it, vi } from 'vitest'
import { savedWordsList, saveWord } from '@/core/db/accessors/saved'
import { db } from '@/core/db/open'
import type { SavedWord } from '@/core/db/saved-records'
import { toggleWordMet } from './dict-card'
import { savedIdOf } from './saved-word'

vi.mock('@/platform/assets', () => ({ assets: {} }))
vi.mock('@/platform/sounds', () => ({ sounds: {} }))
vi.mock('@/core/db/open')

const saved = (lemma: string, reading: string, cueIndex: number) =>
  ({ id: `${lemma}|${reading}`, lemma, reading, episodeId: 'a', cueIndex }) as SavedWord

const WORDS = [
  saved('飲む', 'のむ', 1),
  saved('方', 'ほう', 2),
  saved('一', 'いち', 3),
  saved('Haus', '', 4),
]

it.each([
  ['in another line', { lemma: '飲む', reading: 'のむ' }, 'のみたい', 9, '飲む|のむ'],
  ['now read otherwise', { lemma: '方', reading: 'かた' }, 'かた', 2, '方|ほう'],
  ['another word elsewhere', { lemma: '方', reading: 'かた' }, 'かた', 9, null],
  ['now cut otherwise', { lemma: '一人', reading: 'ひとり' }, 'いち', 3, '一|いち'],
  ['at the head of a sentence', { lemma: 'haus', reading: '' }, 'Haus', 9, 'Haus|'],
  ['another word of the line', { lemma: '本', reading: 'ほん' }, 'ほん', 2, null],
])('knows a saved word: %s', (_, save, text, cueIndex, id) => {
  expect(savedIdOf(WORDS, { save, text, at: { episodeId: 'a', cueIndex } })).toBe(id)
})

it('one tap takes out what two devices have saved, one of them with a capital', () => {
  const word = saved('haus', '', 4)
  for (const one of [word, saved('Haus', '', 1)]) saveWord(db, one)
  const savedId = () => savedIdOf(savedWordsList(db), { save: word })
  toggleWordMet({ ...word, pos: '', gloss: '' }, savedId(), { ...word, episodeTitle: '' })
  expect(savedId()).toBeNull()
})
