import { expect, it } from 'vitest'
import { startCode } from './start-code'

it.each([
  [{ overlay: 'filter', result: 'found' }, 'H50h'],
  [{ kind: 'otherLang', result: 'found' }, 'H50e'],
  [{ kind: 'toString', result: 'broken' }, 'H50g'],
  [{ result: 'nothing' }, 'H50'],
])('opens a designed page in the state that the URL names: %o', (params, code) => {
  expect(startCode(params)).toBe(code)
})
