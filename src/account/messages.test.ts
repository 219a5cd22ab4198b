import { sql } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { openTestDb } from '@/core/db/testing'
import { StorageError } from '@/platform/storage-errors'
import { failureText } from './messages'

it('does not blame the service for a full disk', async () => {
  expect(failureText(new StorageError('diskFull'))).toContain('空间')

  const db = await openTestDb()
  db.run(sql`pragma max_page_count = 1`)
  try {
    db.run(sql`insert into local_kv values ('note', ${'灯台'.repeat(100_000)}, 0)`)
    expect.unreachable()
  } catch (error) {
    expect(failureText(error)).toContain('空间')
  }
})
