import { addClips, type Clip, type NewClip } from '@/core/db/accessors/clips'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'
import { isAmong } from '@/core/db/many-rows'
import { items, progress } from '@/core/db/schema'

// Pieces of text that the user keeps for study.

/** Stands in place of an address for a text that another app shared without one. */
export const SHARE_SOURCE = 'ios-app:share'
/** In UTF-16 units. */
export const CLIP_MAX_CHARS = 2000

export const isWebSource = (url: string): boolean => /^https?:\/\//i.test(url)

/** The library's key for a clip that has been opened. */
export const clipItemKey = (id: string): ItemKey => `clip:${id}`

export function cleanClipText(text: string): string {
  const clean = text.replace(/\r\n?/g, '\n').replaceAll('\u00a0', ' ').trim()
  // Never half a character.
  return clean.slice(0, CLIP_MAX_CHARS).replace(/[\ud800-\udbff]$/, '')
}

/** Null for an empty text and for one that is there already. The oldest go when there are too many. */
export function saveClip(db: Db, clip: NewClip, at = new Date()): Clip | null {
  return db.transaction(tx => {
    const { added, dropped } = addClips(tx, [{ ...clip, exact: cleanClipText(clip.exact) }], at)
    const droppedItems = dropped.map(clipItemKey)
    if (droppedItems.length > 0) {
      tx.delete(progress).where(isAmong(progress.itemKey, droppedItems)).run()
      tx.delete(items).where(isAmong(items.key, droppedItems)).run()
    }
    return added[0] ?? null
  })
}
