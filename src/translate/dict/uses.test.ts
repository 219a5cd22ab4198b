import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { usesInLine } from './uses'

const table: Record<string, string[]> = JSON.parse(
  readFileSync('assets/dict/zh-gloss.dat', 'utf8'),
).entries

it('can read every pattern of scripts/make-zh-gloss/uses/', () => {
  const rows = Object.entries(table).filter(([key]) => key.startsWith('＿'))
  const broken = rows.flatMap(([key, uses]) => {
    const [lemma = '', reading = ''] = key.slice(1).split('|')
    return uses.filter(use => {
      // No row can match "ご＿に|＿に使", because ＿ must be there only once.
      if (/＿.*＿.*：/.test(use)) return true
      const posDetail = /^\[(.*?)\]/.exec(use)?.[1] ?? ''
      const token = { surface: lemma, reading, lemma, pos: '', posDetail }
      const word = { ...token, start: 0, end: lemma.length, tokenStart: 0, tokenEnd: 1 }
      try {
        // A row that never matches returns null, and one that can't be parsed returns "".
        return usesInLine({ get: () => [use] }, { tokens: [token], words: [] }, word)?.here === ''
      } catch {
        return true
      }
    })
  })
  expect(broken).toEqual([])
})
