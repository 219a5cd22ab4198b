import { expect, it } from 'vitest'
import { currentFingerprint, recordedFingerprint } from './lists'

it('the dictionaries are up to date with their lists', () => {
  expect(recordedFingerprint(), 'run `npm run dictionaries`, and commit its output').toBe(
    currentFingerprint(),
  )
})
