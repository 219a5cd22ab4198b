import type { MinimapBar } from '@/analysis/minimap'
import type { ItemKey, LineKey, SourceKey } from '@/core/db/keys'
import type { ArtSpec } from '@/design/art/art-spec'
import type { TextRun } from '@/design/text/ta-layout'
import type { DownloadView } from '@/downloads/download-status'
import type { RowStatus } from '@/ui/kit/list-rows'

/** What the page of an episode shows, whether it is the user's or made up for a designed screen. */
export type EpisodeView = {
  key: ItemKey
  sourceKey: SourceKey
  /** Empty where it isn't known. */
  show: string
  /** Example data. */
  demo: boolean
  art: ArtSpec
  about?: AboutShow
  /** Empty for none. */
  meta: string
  title: string
  status?: RowStatus
  play: {
    label: string
    /** The player, or what it shows as long as there is no transcript. */
    target: 'H21' | 'H05'
  }
  /** How many speech points there are, in words. */
  points?: string
  transcript: boolean
  /** The transcript is being read, so there will be more to show. */
  isReading?: boolean
  minimap?: MinimapView
  saved?: { title: string; lines: EpisodeSavedLine[] }
  description?: string
  descriptionZh?: string
  /** As the feed names it. */
  language?: string
  /** About its copy on the device. */
  note?: string
  more?: {
    link: string | null
    audioUrl: string | null
    read: boolean
    download: DownloadView | null
  }
}

export type AboutShow = {
  name: string
  author?: string
  art: ArtSpec
  description?: string
  subscribed: boolean
}

export type MinimapView = {
  bars: readonly MinimapBar[]
  /** From 0 to 1. */
  cursor?: number
  left: string
  right: string
  label: string
}

export type EpisodeSavedLine = {
  key: LineKey
  /** As it is shown: "086". */
  no: string
  time: string
  runs: TextRun[]
  /** As it is written, where that differs. */
  kanjiLine?: string
  /** The line's place in the transcript. */
  at: string
  /** Where it begins, by which it is found in another transcript. */
  ref: string
  label: string
}
