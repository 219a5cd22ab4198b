import { eq } from 'drizzle-orm'
import type { Db } from '@/core/db/database'
import { translations } from '@/core/db/schema'
import type { ResultCache } from './translator'

export const createResultCache = (db: Db, now: () => number = Date.now): ResultCache => ({
  get: key => db.select().from(translations).where(eq(translations.key, key)).get()?.text ?? null,
  put(key, text) {
    const values = { text, at: now() }
    db.insert(translations)
      .values({ key, ...values })
      .onConflictDoUpdate({ target: translations.key, set: values })
      .run()
  },
  clear: () => void db.delete(translations).run(),
})
