import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { RowStatus } from '@/ui/kit/list-rows'
import type { MoreItem } from '@/ui/kit/overlays/more-menu'

/** What the downloader and the transcriber do for the page of a source. */
export type SourceWork = {
  /**
   * A hook that draws again when a download moves. What it gives tells how the download of an item
   * stands, with `more` after it, or null when there is nothing to tell.
   */
  useDownloadStatus(): (key: ItemKey, more: string) => RowStatus | null
  /** The menu entries for an episode's audio. */
  downloadMenu(key: ItemKey): MoreItem[]
  removeDownloadsOf(sourceKey: SourceKey): void
  /** Stops the transcriptions that run. */
  stopTranscribing(keys: readonly ItemKey[]): void
  /** Deletes the source's downloaded audio but that of its newest episode. */
  keepLatest(sourceKey: SourceKey): void
}

let work: SourceWork = {
  useDownloadStatus: () => () => null,
  downloadMenu: () => [],
  removeDownloadsOf() {},
  stopTranscribing() {},
  keepLatest() {},
}

export const sourceWork = (): SourceWork => work

/** Called when the app starts, before anything is drawn: the transcriber builds on the feeds. */
export function installSourceWork(installed: SourceWork): void {
  work = installed
}
