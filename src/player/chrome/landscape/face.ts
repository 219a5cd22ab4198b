import { useEffect } from 'react'
import { Platform } from 'react-native'
import { createStore } from '@/core/state/create-store'
import { useIsLowAndWide } from '@/ui/kit/low-window'
import { useYtVideo } from '@/youtube/video'
import type { PlayerProps } from '../../types'
import { useItemVideo } from '../video/item-video'

// A phone is turned to see the large subtitles, and turned back to leave them. The window of a
// browser often can't be turned, so there they can be opened and closed as well.

export const LANDSCAPE = '横屏字幕'

/** What the user asked for since the window was last turned. */
const useAsked = createStore<{ isOpen: boolean | null }>('landscape', () => ({ isOpen: null }))

const ask = (isOpen: boolean) => useAsked.setState({ isOpen })

/** Whether there is a line to be shown alone. */
function useHasLine({ view, ui }: Pick<PlayerProps, 'view' | 'ui'>): boolean {
  const video = useItemVideo(view)
  const isAd = useYtVideo(({ ad }) => ad)
  return view.hasTranscript && !ui.study && (!video || (video.hasLines && !isAd))
}

/** Opens the large subtitles, where that takes more than a turn of the hand. */
export function useOpenLandscape(player: Pick<PlayerProps, 'view' | 'ui'>) {
  return useHasLine(player) && Platform.OS === 'web' ? () => ask(true) : null
}

export function useLandscapeFace(player: Pick<PlayerProps, 'view' | 'ui'>) {
  const hasLine = useHasLine(player)
  // Tablets and browsers' windows are mostly wider than high, and have room for the player itself.
  const isTurned = useIsLowAndWide()
  const { isOpen } = useAsked()
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was asked for ends with each turn
  useEffect(() => () => useAsked.setState({ isOpen: null }), [isTurned])
  return {
    hasLine,
    isShown: hasLine && (isOpen ?? isTurned),
    close: Platform.OS === 'web' ? () => ask(false) : undefined,
  }
}
