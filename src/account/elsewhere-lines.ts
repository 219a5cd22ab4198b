import { and, desc, eq, notInArray } from 'drizzle-orm'
import { useMemo } from 'react'
import type { Db } from '@/core/db/database'
import type { ItemKey, LineKey } from '@/core/db/keys'
import { useTablesVersion } from '@/core/db/live-tables'
import { db } from '@/core/db/open'
import { savedLines, syncRows } from '@/core/db/schema'
import { parseJson } from '@/core/db/stored-json'
import { fieldsOf } from '@/core/is-record'

/** A line of a video saved on another device. Its text is only on that device. */
export type ElsewhereLine = {
  key: LineKey
  itemKey: ItemKey
  /** Title of the video. */
  title: string
  /** Index of the line in the transcript, if known. */
  index: number | null
  startMs: number
}

/** Returns the lines saved on other devices, newest first. */
export function elsewhereLines(db: Db): ElsewhereLine[] {
  const localKeys = db.select({ key: savedLines.key }).from(savedLines)
  return db
    .select()
    .from(syncRows)
    .where(and(eq(syncRows.kind, 'elsewhere'), notInArray(syncRows.key, localKeys)))
    .orderBy(desc(syncRows.at), desc(syncRows.key))
    .all()
    .flatMap(({ key, value }) => {
      const { itemKey, title, index, startMs } = fieldsOf(parseJson(value))
      if (typeof itemKey !== 'string' || typeof startMs !== 'number') return []
      return {
        key,
        itemKey,
        title: typeof title === 'string' ? title : '',
        index: typeof index === 'number' ? index : null,
        startMs,
      }
    })
}

/** Unsaves the line here. The next sync also unsaves it on the device that has it. */
export function removeElsewhereLine(db: Db, key: LineKey): void {
  db.delete(syncRows)
    .where(and(eq(syncRows.kind, 'elsewhere'), eq(syncRows.key, key)))
    .run()
}

export function useElsewhereLines(): ElsewhereLine[] {
  const version = useTablesVersion(['sync_rows', 'saved_lines'])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version means new rows
  return useMemo(() => elsewhereLines(db), [version])
}
