import type { DbItem } from '../schema'

/** From this age on an item no longer counts as unread. */
export const UNREAD_MS = 30 * 86_400_000

/** The part of its length from which on an item counts as finished. */
export const FINISHED_AT = 0.95

export const isUnread = (item: Pick<DbItem, 'readAt' | 'publishedAt'>, now: number): boolean =>
  item.readAt === null && (item.publishedAt === null || now - item.publishedAt < UNREAD_MS)

export const isFinished = (positionSec: number, durationSec?: number | null): boolean =>
  Boolean(durationSec) && positionSec / durationSec! >= FINISHED_AT
