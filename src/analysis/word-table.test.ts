import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { wordTable } from './word-table'

it.each(['zh-gloss', 'kata-en'])('finds every word of %s, and no other', name => {
  const file = readFileSync(`assets/dict/${name}.dat`)
  const table = wordTable<string | string[]>(file)
  const entries = Object.entries<string | string[]>(JSON.parse(file.toString()).entries)
  expect(entries.filter(([word, value]) => `${table.get(word)}` !== `${value}`)).toEqual([])
  expect(['', '!', '食べ', '食べるよ', 'ｚｚ', 'entries'].map(word => table.get(word))).toEqual(
    Array(6).fill(undefined),
  )
})

it('refuses another file', () => {
  const page = new TextEncoder().encode('<!doctype html>\n<title>Welcome to our network</title>\n')
  expect(() => wordTable(page)).toThrow('文件里没有 entries')
})
