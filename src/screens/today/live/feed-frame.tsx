import { type ReactElement, type RefObject, useEffect, useState } from 'react'
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native'
import { studyLangNow } from '@/core/lang/current'
import { logReason } from '@/core/net/net-error'
import { PullRefresh } from '@/ui/kit/pull-refresh'
import type { ListFrame } from '@/ui/kit/screen'
import { refreshSubs } from '../../subs/subs-view'
import type { FeedCardView } from '../model/card'
import type { Reading } from '../model/steady-items'
import { fetchOffers } from '../model/use-offers'

export type FeedProps = ListFrame & {
  cards: readonly FeedCardView[]
  header: ReactElement
  /** Stands below the cards. */
  note: ReactElement | null
  reading: RefObject<Reading>
  /** Lays the feed out with what is new. */
  takeNew: () => void
}

/** What both looks of the feed have in common; `padding` is the room beside their cards. */
export function useFeedFrame(props: Omit<FeedProps, 'cards' | 'note'>, padding: number) {
  const { header, reading, takeNew, top, bottom, side, showsIndicator } = props
  const [isRefreshing, setIsRefreshing] = useState(false)
  useEffect(() => {
    // The other look may have been scrolled.
    reading.current.y = 0
  }, [reading])
  async function refresh(): Promise<void> {
    setIsRefreshing(true)
    try {
      await Promise.all([refreshSubs(), fetchOffers(studyLangNow())])
    } catch (error) {
      console.warn('[Tavolin] 首页没刷新完：', logReason(error))
    }
    setIsRefreshing(false)
    takeNew()
  }
  return {
    header: <View style={[styles.header, { marginHorizontal: -padding }]}>{header}</View>,
    frame: {
      contentContainerStyle: {
        paddingTop: top,
        paddingHorizontal: side + padding,
        paddingBottom: bottom,
      },
      showsVerticalScrollIndicator: showsIndicator,
      refreshControl: <PullRefresh refreshing={isRefreshing} onRefresh={() => void refresh()} />,
      // With more, browsers tell the last place only when a tap may have hidden the page already.
      scrollEventThrottle: 1,
    },
    noteScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
      // A page that is hidden has no height.
      if (nativeEvent.layoutMeasurement.height > 0) reading.current.y = nativeEvent.contentOffset.y
    },
  }
}

const styles = StyleSheet.create({ header: { paddingBottom: 12 } })
