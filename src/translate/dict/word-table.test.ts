import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { wordTable } from './word-table'

it('has every word of the file, and no other', () => {
  const file = readFileSync('assets/dict/zh-gloss.dat')
  const table = wordTable<string[]>(file)
  const entries = Object.entries<string[]>(JSON.parse(file.toString()).entries)
  expect(entries.filter(([word, glosses]) => table.get(word)?.join() !== glosses.join())).toEqual(
    [],
  )
  expect(['', '!', '食べ', '食べるよ', 'ｚｚ', 'entries'].map(word => table.get(word))).toEqual(
    Array(6).fill(undefined),
  )
})
