import { expect, it } from 'vitest'
import { listsNow, listsOfDictionaries } from './lists'

it('the dictionaries are made from the lists as they stand', () => {
  expect(listsOfDictionaries(), 'run `npm run dictionaries`, and commit what it makes').toBe(
    listsNow(),
  )
})
