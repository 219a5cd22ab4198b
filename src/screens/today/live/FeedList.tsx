import { FlashList } from '@shopify/flash-list'
import { type ReactElement, useEffect, useMemo, useState } from 'react'
import { FlatList, StyleSheet, View } from 'react-native'
import { onTablesChange } from '@/core/db/live-tables'
import { studyLangNow } from '@/core/lang/current'
import { logReason } from '@/core/net/net-error'
import { onFront } from '@/platform/app-state'
import { LIST_WINDOW } from '@/ui/kit/list-rows'
import { useNamedGroup } from '@/ui/kit/named-group'
import { PullRefresh } from '@/ui/kit/pull-refresh'
import { refreshSubs } from '../../subs/subs-view'
import type { FeedCardView } from '../model/card'
import { type HomeListRow, homeListRows } from '../model/list-rows'
import { fetchOffers } from '../model/use-offers'
import type { FeedScope } from '../today-ui'
import { LiveCard, LiveRow } from './cells'
import { HomeGroupHead } from './HomeRow'

type Props = {
  cards: readonly FeedCardView[]
  header: ReactElement
  /** Stands in place of cards. */
  empty: ReactElement | null
  /** Kept free for the status bar. */
  top: number
  showsIndicator: boolean
}

/** The feed as a list, by day where it holds nothing but what is new. */
export function FeedRows({ cards, scope, ...frame }: Props & { scope: FeedScope }) {
  const now = useFeedNow()
  const rows = useMemo(() => homeListRows(cards, scope, now), [cards, scope, now])
  const gap = { paddingBottom: scope === 'rec' ? 8 : 6 }
  return (
    <FlatList
      {...useFrame(frame, ROWS_SIDE)}
      {...useNamedGroup('内容列表')}
      data={rows}
      keyExtractor={keyOf}
      windowSize={LIST_WINDOW}
      renderItem={({ item }) => (
        <View style={gap}>
          {item.type === 'head' ? (
            <HomeGroupHead label={item.label} first={item.first} />
          ) : (
            <LiveRow card={item.card} pos={item.pos} scope={scope} />
          )}
        </View>
      )}
    />
  )
}

/** The feed in columns, each as long as its cards. */
export function FeedColumns({ cards, w, ...frame }: Props & { w: number }) {
  return (
    <FlashList
      {...useFrame(frame, COLUMNS_SIDE)}
      {...useNamedGroup('内容瀑布流')}
      masonry
      numColumns={3}
      data={cards}
      keyExtractor={keyOf}
      maintainVisibleContentPosition={STAY}
      renderItem={({ item, index }) => (
        <View style={styles.cell}>
          <LiveCard card={item} pos={index} w={w} />
        </View>
      )}
    />
  )
}

const STAY = { disabled: true }
const ROWS_SIDE = 12
const COLUMNS_SIDE = 5

const keyOf = ({ key }: HomeListRow | FeedCardView) => key

function useFrame({ header, empty, top, showsIndicator }: Omit<Props, 'cards'>, side: number) {
  const [isRefreshing, setIsRefreshing] = useState(false)
  async function refresh(): Promise<void> {
    setIsRefreshing(true)
    try {
      await Promise.all([refreshSubs(), fetchOffers(studyLangNow())])
    } catch (error) {
      console.warn('[Tavolin] 首页没刷新完：', logReason(error))
    }
    setIsRefreshing(false)
  }
  return {
    ListHeaderComponent: <View style={[styles.header, { marginHorizontal: -side }]}>{header}</View>,
    ListEmptyComponent: empty,
    contentContainerStyle: {
      paddingTop: top,
      paddingHorizontal: side,
      paddingBottom: BELOW_FEED,
    },
    showsVerticalScrollIndicator: showsIndicator,
    refreshControl: <PullRefresh refreshing={isRefreshing} onRefresh={() => void refresh()} />,
  }
}

/** For the bottom bar and the mini player. */
const BELOW_FEED = 170

/** The time by which days are told: it moves when something new comes, and when the user does. */
function useFeedNow(): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const renew = () => setNow(Date.now())
    const stops = [onTablesChange(['items'], renew), onFront(renew)]
    return () => {
      for (const stop of stops) stop()
    }
  }, [])
  return now
}

const styles = StyleSheet.create({
  header: { paddingBottom: 12 },
  cell: { paddingHorizontal: 3, paddingBottom: 6 },
})
