import { expect, it } from 'vitest'
import { redirectSystemPath } from './system-path'

it.each([
  ['tavolin://auth/callback?code=1', '/', ''],
  ['tavolin://auth/callback', '/', ''],
  ['/auth/callback#x', '/', ''],
  ['auth/callback', '/', ''],
  ['tavolin://dataUrl=tavolinShareKey', '/', ''],
  ['/source/a/auth/callback', null, null],
  ['/auth/callbacks', null, null],
  ['/article/x?dataUrl=1', null, null],
])('%s opens %s at the start and %s later (null: the path itself)', (path, atStart, later) => {
  expect(redirectSystemPath({ path, initial: true })).toBe(atStart ?? path)
  expect(redirectSystemPath({ path, initial: false })).toBe(later ?? path)
})
