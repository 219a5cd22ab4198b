import { addClips, type NewClip, removeClips } from '@/core/db/accessors/clips'
import type { Db } from '@/core/db/database'
import { clipItemKey } from '@/core/db/keys'
import { isAmong } from '@/core/db/many-rows'
import { items, progress } from '@/core/db/schema'

// Pieces of text that the user keeps for study.

// What stands in place of an address for a text that has none.
export const APP_SOURCE = 'ios-app:'
export const SHARE_SOURCE = `${APP_SOURCE}share`
export const PASTE_SOURCE = `${APP_SOURCE}paste`
export const TYPED_SOURCE = `${APP_SOURCE}typed`

/** In UTF-16 units. */
export const CLIP_MAX_CHARS = 2000

export const isWebSource = (url: string): boolean => /^https?:\/\//i.test(url)

export function cleanClipText(text: string): string {
  const clean = tidyText(text)
  // Never half a character.
  return clean.slice(0, CLIP_MAX_CHARS).replace(/[\ud800-\udbff]$/, '')
}

const tidyText = (text: string) => text.replace(/\r\n?/g, '\n').replaceAll('\u00a0', ' ').trim()

/** Whether a clip keeps only the beginning of a text. */
export const isCutInClip = (text: string): boolean => tidyText(text).length > CLIP_MAX_CHARS

/**
 * "same" for one that is there already, and for an empty text; "full" when it was saved and older
 * ones had to go for it.
 */
export function saveClip(db: Db, clip: NewClip, at = new Date()): 'saved' | 'full' | 'same' {
  return db.transaction(tx => {
    const { added, dropped } = addClips(tx, [{ ...clip, exact: cleanClipText(clip.exact) }], at)
    deleteItems(tx, dropped)
    if (added.length === 0) return 'same'
    return dropped.length > 0 ? 'full' : 'saved'
  })
}

/** False when there is no such clip. */
export function deleteClip(db: Db, id: string): boolean {
  return db.transaction(tx => {
    deleteItems(tx, [id])
    return removeClips(tx, [id]).length > 0
  })
}

/** What the library has of clips that were opened. */
function deleteItems(db: Db, clipIds: readonly string[]): void {
  if (clipIds.length === 0) return
  const keys = clipIds.map(clipItemKey)
  db.delete(progress).where(isAmong(progress.itemKey, keys)).run()
  db.delete(items).where(isAmong(items.key, keys)).run()
}
