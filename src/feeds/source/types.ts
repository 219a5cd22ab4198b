import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { ArtSpec } from '@/design/art/art-spec'
import type { IconName } from '@/design/icons/Icon'
import type { ScreenCode } from '@/nav/codes'
import type { RowStatus } from '@/ui/kit/list-rows'

// What the page of a source shows, whether the source is stored, only looked at, a folder of the
// user's own files or made up for a designed screen.

export type SourceView = {
  /** Of a show that isn't stored, the id by which it was looked at. */
  key: SourceKey
  kind: 'podcast' | 'site' | 'youtube' | 'local-folder'
  /** Example data. */
  demo: boolean
  art: ArtSpec
  title: string
  author?: string
  level?: string
  meta?: string
  /** Missing where there is nothing to subscribe to. */
  subscribed?: boolean
  /** Of its feed. */
  url?: string
  description?: string
  descriptionZh?: string
  /** As the feed names it. */
  language?: string
  prepare?: { label: string; tip: string; on: boolean }
  notify?: boolean
  keep1?: boolean
  listTitle: string
  count: string
  /** There are more items than rows. */
  older?: boolean
  listTip?: string
  rows: SourceItemRow[]
  /** What is asked before unsubscribing. */
  unsub: { title: string; lines: string[] }
}

export type SourceItemRow = {
  key: ItemKey
  /** One of the user's own files. */
  local: boolean
  unread: boolean
  no?: string
  title: string
  titleDim: boolean
  /** Plays now. */
  current: boolean
  desc?: string
  /** The description is the app's own words, and not the feed's. */
  isOwnDesc?: boolean
  status?: RowStatus
  /** Of the playback, from 0 to 1. */
  progress?: number
  progressGap?: number
  links: RowLink[]
  /** The page that a tap opens. */
  open: ScreenCode | null
  /** Opened outside the app where there is no page. */
  url?: string
  thumb?: ArtSpec
  action?: RowAction
  /** Of the user's own files: what they are, and their subtitles. */
  meta?: string
  subs?: string
  subsMissing?: boolean
}

export type RowLink = {
  kind: 'resume' | 'saved' | 'points'
  icon: IconName
  label: string
  target: ScreenCode
}

export type RowAction =
  | { kind: 'play'; variant: 'primary' | 'outline'; target: ScreenCode; label: string }
  | { kind: 'stop' | 'download' | 'retry' | 'pickSubs'; label: string }
  | { kind: 'origin'; url: string; label: string }
