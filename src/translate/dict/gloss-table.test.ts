import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { glossTable } from './gloss-table'

it('has every word of the file, and no other', () => {
  const json = readFileSync('assets/dict/zh-gloss.dat', 'utf8')
  const table = glossTable(json)
  const entries = Object.entries<string[]>(JSON.parse(json).entries)
  expect(entries.filter(([word, glosses]) => table.get(word)?.join() !== glosses.join())).toEqual(
    [],
  )
  expect(['', '!', '食べ', '食べるよ', 'ｚｚ', 'entries'].map(word => table.get(word))).toEqual(
    Array(6).fill(undefined),
  )
})
