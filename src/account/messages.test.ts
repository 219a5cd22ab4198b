import { expect, it } from 'vitest'
import { StorageError } from '@/platform/storage-errors'
import { failureText } from './messages'

it('a full disk is not blamed on the service', () => {
  expect(failureText(new StorageError('diskFull'))).toContain('空间')
})
