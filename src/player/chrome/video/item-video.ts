import { useItem } from '@/core/db/live-queries'
import { isLocalItem } from '@/core/files/media-file'
import { videoIdOf } from '@/youtube/items'
import { useYtVideo } from '@/youtube/video'
import type { PlayerView } from '../../types'

/** The picture that belongs to an item. */
export type ItemVideo = {
  /** Or else it is only seen: there are no lines to study, or it can't be played here. */
  hasLines: boolean
} & (
  | {
      /** One of the user's own files. */
      kind: 'own'
    }
  | { kind: 'youtube'; videoId: string }
)

/** Null for an item that is only heard, and for all of the demo world. */
export function useItemVideo({ item, hasTranscript }: PlayerView): ItemVideo | null {
  const row = useItem(item.key)
  const isBlocked = useYtVideo(({ itemKey, phase }) => itemKey === item.key && phase === 'blocked')
  if (row?.kind !== 'video') return null
  const hasLines = hasTranscript && !isBlocked
  if (isLocalItem(row.key)) return { kind: 'own', hasLines }
  const videoId = videoIdOf(row)
  return videoId ? { kind: 'youtube', videoId, hasLines } : null
}
