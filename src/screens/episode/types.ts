import type { MinimapBar } from '@/analysis/minimap'
import type { ItemKey, LineKey, SourceKey } from '@/core/db/keys'
import type { ArtSpec } from '@/design/art/art-spec'
import type { TextRun } from '@/design/text/ta-layout'
import type { DownloadView } from '@/downloads/download-status'
import type { RowStatus } from '@/ui/kit/list-rows'

/** Everything that an episode's page shows, from the user's library or the demo world. */
export type EpisodeView = {
  key: ItemKey
  sourceKey: SourceKey
  /** Empty if unknown. */
  show: string
  /** Whether this is demo data. */
  demo: boolean
  art: ArtSpec
  about?: AboutShow
  /** Empty for none. */
  meta: string
  title: string
  status?: RowStatus
  play: {
    label: string
    /** The player, or the page shown instead while there is no transcript. */
    target: 'H21' | 'H05'
  }
  /** Label with the number of speech points. */
  points?: string
  transcript: boolean
  /** Whether the transcript is still loading, so that more will appear. */
  isLoading?: boolean
  minimap?: MinimapView
  saved?: { title: string; lines: EpisodeSavedLine[] }
  description?: string
  descriptionZh?: string
  /** Language code from the feed. */
  language?: string
  /** Tells whether the audio is on the device. */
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
  /** Current position, from 0 to 1. */
  cursor?: number
  left: string
  right: string
  label: string
}

export type EpisodeSavedLine = {
  key: LineKey
  /** The number shown, such as "086". */
  no: string
  time: string
  runs: TextRun[]
  /** The written form, if it differs. */
  kanjiLine?: string
  /** Index of the line in the transcript. */
  at: string
  /** Start of the line in ms, which also finds it in another transcript. */
  ref: string
  label: string
}
