import { beforeEach, expect, it } from 'vitest'
import type { Db } from '../database'
import type { SavedLine, SavedWord } from '../saved-records'
import { cardEdits, reports, savedLines, savedWords } from '../schema'
import { openTestDb } from '../testing'
import { cardEditsList, putCardEdit } from './card-edits'
import { clearReports, putReport, reportKeys, reportsList } from './reports'
import {
  addGloss,
  removeLine,
  savedLineItemKeys,
  savedLinesList,
  savedLinesOf,
  savedWordsList,
  saveLine,
  saveWord,
} from './saved'

let db: Db
beforeEach(async () => {
  db = await openTestDb()
})

const line = (text: string) => ({ text }) as SavedLine
const word = (id: string, gloss = '') => ({ id, gloss }) as SavedWord

it('keeps the place of a line that is saved again', () => {
  saveLine(db, 'a', 'item', 1, line('first'), 10)
  saveLine(db, 'b', 'item', 2, line('b'), 20)
  saveLine(db, 'c', 'item', 3, line('c'), 20)
  saveLine(db, 'a', 'other', 9, line('again'), 30)
  const list = savedLinesList(db)
  expect(list.map(({ key }) => key)).toEqual(['c', 'b', 'a'])
  expect(list[2]).toEqual({
    key: 'a',
    itemKey: 'item',
    startMs: 1,
    savedAt: 10,
    line: line('again'),
  })
  expect([savedLinesList(db, 0).length, savedLinesList(db, 2).length]).toEqual([3, 2])
  removeLine(db, 'a')
  removeLine(db, 'none')
  expect(savedLineItemKeys(db)).toEqual(['item', 'item'])
})

it('finds the lines of one item', () => {
  const items = ['rss:a', 'rss:a#1', 'rss:a:1', 'rss:b']
  for (const [at, item] of items.entries()) {
    saveLine(db, `${item}:s1`, item, 1, line(item), at)
    saveLine(db, `${item}:s2`, item, 2, line(item), at + 10)
  }
  for (const item of items) {
    expect(savedLinesOf(db, item).map(({ key }) => key)).toEqual([`${item}:s2`, `${item}:s1`])
  }
})

it('adds a missing meaning to a saved word, which keeps its place', () => {
  saveWord(db, word('Öl|'), 10)
  saveWord(db, word('b|', 'known'), 20)
  for (const id of ['öl|', 'b|', 'none']) addGloss(db, id, 'late')
  expect(savedWordsList(db)).toEqual([word('b|', 'known'), word('Öl|', 'late')])
})

it('moves a word that is saved again to the top', () => {
  saveWord(db, word('a'), 10)
  saveWord(db, word('b'), 20)
  saveWord(db, word('a', 'new'), 30)
  expect(savedWordsList(db)).toEqual([word('a', 'new'), word('b')])
})

it.each(['{"text":', '7', 'null', '""'])('skips only the row that contains %s', data => {
  db.insert(savedLines).values({ key: 'x', itemKey: 'i', savedAt: 1, data }).run()
  db.insert(savedWords).values({ id: 'x', savedAt: 1, data }).run()
  db.insert(cardEdits).values({ key: 'x', updatedAt: 1, data }).run()
  db.insert(reports).values({ key: 'x', at: 1, data }).run()
  saveLine(db, 'a', 'item', 1, line('a'))
  saveWord(db, word('a'))
  putCardEdit(db, 'a', [1])
  putReport(db, 'a', { a: 1 })
  expect(savedLinesList(db).map(({ key }) => key)).toEqual(['a'])
  expect(savedWordsList(db)).toEqual([word('a')])
  expect(cardEditsList(db)).toEqual([{ key: 'a', data: [1] }])
  expect(reportsList(db)).toEqual([{ a: 1 }])
})

it('lists reports in order until they are cleared', () => {
  putReport(db, 'c', { n: 3 }, 1)
  putReport(db, 'b', { n: 2 }, 1)
  putReport(db, 'a', { n: 1 }, 2)
  expect(reportsList(db)).toEqual([{ n: 2 }, { n: 3 }, { n: 1 }])
  clearReports(db)
  expect(reportKeys(db)).toEqual([])
})
