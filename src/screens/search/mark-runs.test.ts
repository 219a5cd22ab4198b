import { expect, it } from 'vitest'
import { markRuns } from './mark-runs'

it.each([
  ['春は、春らしい', '春', '[春]は、[春]らしい'],
  ['Radio RADIO', ' radio ', '[Radio] [RADIO]'],
  ['100% か (100%)', '%)', '100% か (100[%)]'],
  ['İstanbul の夜', 'の', 'İstanbul [の]夜'],
  ['Don’t!', "don't", '[Don’t]!'],
  ['ああ', 'い', 'ああ'],
  ['ああ', ' ', 'ああ'],
  [`${'前'.repeat(100)}春${'後'.repeat(100)}`, '春', `…${'前'.repeat(40)}[春]${'後'.repeat(100)}`],
  [`𠮷${'前'.repeat(39)}春`, '春', `…${'前'.repeat(39)}[春]`],
])('in %s marks %s', (text, query, marked) => {
  const runs = markRuns(text, query)
  expect(runs.map(({ kind, text }) => (kind === 'mark' ? `[${text}]` : text)).join('')).toBe(marked)
})
