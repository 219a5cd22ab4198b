import type { Db } from '../database'
import { cardEdits } from '../schema'
import { parseObject } from '../stored-json'

export function putCardEdit(db: Db, key: string, record: object, at = Date.now()): void {
  const values = { data: JSON.stringify(record), updatedAt: at }
  db.insert(cardEdits)
    .values({ key, ...values })
    .onConflictDoUpdate({ target: cardEdits.key, set: values })
    .run()
}

export const cardEditsList = (db: Db): { key: string; data: object }[] =>
  db
    .select()
    .from(cardEdits)
    .all()
    .flatMap(({ key, data: text }) => {
      const data = parseObject(text)
      return data ? [{ key, data }] : []
    })
