import type { ItemKey } from '@/core/db/keys'
import { deferred } from '@/core/deferred'

export type PlaybackHooks = {
  /** An item is about to be loaded. */
  opening(): void
  /** An item is listened to, and not only looked at. Told again after each pause. */
  started(itemKey: ItemKey): void
  /** The item has played to its end by itself. */
  ended(itemKey: ItemKey): void
  /** Asked at each new line. True when the asked keeps the line of now playing up to date. */
  cueReported(itemKey: ItemKey, index: number): boolean
  /** Whether only certain lines of the item are to be heard, wherever they lie. */
  hearsChosen(itemKey: ItemKey): boolean
  /** Whether the item was stopped at the end of the line on show, however late it obeyed. */
  standsAtEnd(itemKey: ItemKey): boolean
  /** The last of these lines was heard. True when those of another item follow. */
  chosenHeard(itemKey: ItemKey): boolean
  /** Returns the next chapter of an audiobook, or null after the last one and for other items. */
  chapterAfter(itemKey: ItemKey): ItemKey | null
  /** The user goes back from a visit to the place that they had in the item. */
  visitOver(itemKey: ItemKey): void
  /** The player is being sent to another place in the item. */
  sought(itemKey: ItemKey): void
  /** Asked when an item plays: whether it may not now, by whichever key it was started. */
  mustBeSilent(): boolean
  /** Silence is asked for, also when there is some already. */
  pausing(itemKey: ItemKey): void
}

/** What playback tells and asks the modules that build on it. */
export const playbackHooks = deferred<PlaybackHooks>()
