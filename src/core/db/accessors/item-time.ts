import { DAY_MS } from '@/core/day'
import type { DbItem } from '../schema'

/** Items older than this no longer count as unread. */
export const UNREAD_MS = 30 * DAY_MS

/** An item counts as finished once this share of it has been played … */
const FINISHED_AT = 0.95
/** … and no more than this is left: in a long item, the last 5% are still worth hearing. */
const MAX_LEFT_SEC = 60

export const isUnread = (item: Pick<DbItem, 'readAt' | 'publishedAt'>, now: number): boolean =>
  item.readAt === null && (item.publishedAt === null || now - item.publishedAt < UNREAD_MS)

/** Where playback stopped, in seconds; 0 if the item was only opened, or is finished. */
export const resumePositionSec = ({ positionSec, finishedAt }: DbItem): number =>
  finishedAt === null && positionSec >= 1 ? positionSec : 0

export const isFinished = (positionSec: number, durationSec?: number | null): boolean =>
  Boolean(durationSec) &&
  positionSec / durationSec! >= FINISHED_AT &&
  durationSec! - positionSec <= MAX_LEFT_SEC
