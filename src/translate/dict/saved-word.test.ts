import { expect, it, vi } from 'vitest'
import { savedWordsList, saveWord } from '@/core/db/accessors/saved'
import { db } from '@/core/db/open'
import type { SavedWord } from '@/core/db/saved-records'
import { toggleWord } from './dict-card'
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
  ['with a different reading now', { lemma: '方', reading: 'かた' }, 'かた', 2, '方|ほう'],
  ['not for another word in another line', { lemma: '方', reading: 'かた' }, 'かた', 9, null],
  ['split differently now', { lemma: '一人', reading: 'ひとり' }, 'いち', 3, '一|いち'],
  ['capitalised at the start of a sentence', { lemma: 'haus', reading: '' }, 'Haus', 9, 'Haus|'],
  ['not for another word in its line', { lemma: '本', reading: 'ほん' }, 'ほん', 2, null],
])('recognises a saved word: %s', (_, save, text, cueIndex, id) => {
  expect(savedIdOf(WORDS, { save, text, at: { episodeId: 'a', cueIndex } })).toBe(id)
})

it('one tap removes a word that two devices have saved, one of them capitalised', () => {
  const word = saved('haus', '', 4)
  for (const one of [word, saved('Haus', '', 1)]) saveWord(db, one)
  const savedId = () => savedIdOf(savedWordsList(db), { save: word })
  toggleWord({ ...word, pos: '', gloss: '' }, savedId(), { ...word, episodeTitle: '' })
  expect(savedId()).toBeNull()
})
