import { DAY_MS } from '@/core/day'
import type { DbItem } from '../schema'

/** From this age on an item no longer counts as unread. */
export const UNREAD_MS = 30 * DAY_MS

/** The part of its length from which on an item counts as finished. */
const FINISHED_AT = 0.95
/** No more than this may be left: the end of a long item is minutes that are still to be heard. */
const MAX_LEFT_SEC = 60

export const isUnread = (item: Pick<DbItem, 'readAt' | 'publishedAt'>, now: number): boolean =>
  item.readAt === null && (item.publishedAt === null || now - item.publishedAt < UNREAD_MS)

/** Where the user stopped, in seconds; 0 for an item that was only opened, or finished. */
export const stoppedAt = ({ positionSec, finishedAt }: DbItem): number =>
  finishedAt === null && positionSec >= 1 ? positionSec : 0

export const isFinished = (positionSec: number, durationSec?: number | null): boolean =>
  Boolean(durationSec) &&
  positionSec / durationSec! >= FINISHED_AT &&
  durationSec! - positionSec <= MAX_LEFT_SEC
