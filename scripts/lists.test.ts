import { expect, it } from 'vitest'
import { listsNow, listsOfDictionaries } from './lists'

it('the dictionaries are up to date with their lists', () => {
  expect(listsOfDictionaries(), 'run `npm run dictionaries`, and commit its output').toBe(
    listsNow(),
  )
})
