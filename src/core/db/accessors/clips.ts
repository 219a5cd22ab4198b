import { and, asc, desc, eq } from 'drizzle-orm'
import type { Db } from '../database'
import { clipItemKey } from '../keys'
import { isAmong } from '../many-rows'
import { clips, type DbClip } from '../schema'
import { savedLineItemKeys, savedWordsList } from './saved'

export const MAX_CLIPS = 500
/** The same for all clips of one web page. What was typed or pasted comes from none. */
export const MAX_CLIPS_PER_PAGE = 100

/** A piece of text with where it stood. Outside folders it has no `folderId`. */
export type Clip = Omit<DbClip, 'folderId'> & { folderId?: string }
export type NewClip = Omit<Clip, 'savedAt'>

const clipOf = ({ folderId, ...clip }: DbClip): Clip => (folderId ? { ...clip, folderId } : clip)

/** An id that begins with the time, so that ids sort as their clips were made. */
export function newClipId(time = Date.now()): string {
  const digits = Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36))
  return `${time.toString(36)}-${digits.join('')}`
}

/** Newest first. */
export const listClips = (db: Db): Clip[] =>
  db.select().from(clips).orderBy(desc(clips.savedAt), desc(clips.id)).all().map(clipOf)

export function getClip(db: Db, id: string): Clip | null {
  const row = db.select().from(clips).where(eq(clips.id, id)).get()
  return row ? clipOf(row) : null
}

/**
 * Adds clips, leaving out empty ones and those that are there already. Where there are too many
 * then, the oldest go; `dropped` names them.
 */
export function addClips(
  db: Db,
  newClips: readonly NewClip[],
  at = new Date(),
): { added: Clip[]; dropped: string[] } {
  const savedAt = at.toISOString()
  return db.transaction(tx => {
    const added: Clip[] = []
    for (const clip of newClips) {
      if (clip.exact === '' || isStored(tx, clip)) continue
      const { id, url, title, exact, prefix, suffix, folderId } = clip
      tx.insert(clips).values({ id, url, title, exact, prefix, suffix, folderId, savedAt }).run()
      added.push({ ...clip, savedAt })
    }
    const pages = new Set(added.map(({ url }) => url).filter(url => /^https?:/i.test(url)))
    const dropped = [...pages].flatMap(url => dropOverflow(tx, MAX_CLIPS_PER_PAGE, added, url))
    dropped.push(...dropOverflow(tx, MAX_CLIPS, added))
    return { added, dropped }
  })
}

const isStored = (db: Db, { url, exact, prefix, suffix }: NewClip) =>
  db
    .select({ id: clips.id })
    .from(clips)
    .where(
      and(
        eq(clips.url, url),
        eq(clips.exact, exact),
        eq(clips.prefix, prefix),
        eq(clips.suffix, suffix),
      ),
    )
    .get() !== undefined

/**
 * Clips in folders, those of which a line or a word was saved, and those just added always stay,
 * even if the limit is passed.
 */
function dropOverflow(db: Db, limit: number, added: readonly Clip[], url?: string): string[] {
  const stored = db
    .select({ id: clips.id, folderId: clips.folderId })
    .from(clips)
    .where(url === undefined ? undefined : eq(clips.url, url))
    .orderBy(asc(clips.savedAt), asc(clips.id))
    .all()
  if (stored.length <= limit) return []
  const kept = new Set([
    ...added.map(({ id }) => clipItemKey(id)),
    ...savedLineItemKeys(db),
    ...savedWordsList(db).map(({ episodeId }) => episodeId),
  ])
  const dropped = stored
    .filter(({ id, folderId }) => !folderId && !kept.has(clipItemKey(id)))
    .slice(0, stored.length - limit)
    .map(({ id }) => id)
  db.delete(clips).where(isAmong(clips.id, dropped)).run()
  return dropped
}

/** Deletes clips and hands them out, for whoever keeps more about them. */
export function removeClips(db: Db, ids: readonly string[]): Clip[] {
  if (ids.length === 0) return []
  return db.delete(clips).where(isAmong(clips.id, ids)).returning().all().map(clipOf)
}

export function moveClips(db: Db, ids: readonly string[], folderId: string | null): void {
  if (ids.length === 0) return
  db.update(clips).set({ folderId }).where(isAmong(clips.id, ids)).run()
}
