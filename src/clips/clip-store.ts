import { eq } from 'drizzle-orm'
import { addClips, type NewClip, removeClips } from '@/core/db/accessors/clips'
import { pruneLines } from '@/core/db/accessors/transcript-lines'
import type { Db } from '@/core/db/database'
import { clipItemKey } from '@/core/db/keys'
import { items, progress } from '@/core/db/schema'
import { isWebAddress } from '@/platform/opener/types'

// Pieces of text that the user keeps for study.

// What stands in place of an address for a text that has none.
export const APP_SOURCE = 'ios-app:'
export const SHARE_SOURCE = `${APP_SOURCE}share`
export const PASTE_SOURCE = `${APP_SOURCE}paste`
export const TYPED_SOURCE = `${APP_SOURCE}typed`

/** In UTF-16 units. */
export const CLIP_MAX_CHARS = 2000

export const isWebSource = isWebAddress

export function cleanClipText(text: string): string {
  const clean = tidyText(text)
  // Never half a character.
  return clean.slice(0, CLIP_MAX_CHARS).replace(/[\ud800-\udbff]$/, '')
}

const tidyText = (text: string) => text.replace(/\r\n?/g, '\n').replaceAll('\u00a0', ' ').trim()

/** Whether a clip keeps only the beginning of a text. */
export const isCutInClip = (text: string): boolean => tidyText(text).length > CLIP_MAX_CHARS

/** "same" for one that is there already, and for an empty text; "cut" for a beginning. */
export function saveClip(db: Db, clip: NewClip, at = new Date()): 'saved' | 'cut' | 'same' {
  const added = addClips(db, [{ ...clip, exact: cleanClipText(clip.exact) }], at)
  if (added.length === 0) return 'same'
  return isCutInClip(clip.exact) ? 'cut' : 'saved'
}

/** False when there is no such clip. */
export function deleteClip(db: Db, id: string): boolean {
  return db.transaction(tx => {
    // What the library has of a clip that was opened.
    const itemKey = clipItemKey(id)
    tx.delete(progress).where(eq(progress.itemKey, itemKey)).run()
    tx.delete(items).where(eq(items.key, itemKey)).run()
    pruneLines(tx, itemKey)
    return removeClips(tx, [id]).length > 0
  })
}
