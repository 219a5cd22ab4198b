import { useEffect, useMemo, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSettings } from '@/core/settings/settings'
import { traceMark } from '@/core/trace-mark'
import { TaText } from '@/design/text/TaText'
import { Button } from '@/ui/kit/buttons'
import { Screen } from '@/ui/kit/screen'
import { PageBackdrop } from '@/ui/skin/surfaces'
import { FeedChrome } from '../FeedChrome'
import { coverUriOf } from '../model/card'
import { useFeedWidth } from '../model/feed-width'
import { useLiveFeed } from '../model/use-live-feed'
import { useTodayUi } from '../today-ui'
import { FeedColumns, FeedRows } from './FeedList'
import { LiveHeader } from './LiveHeader'

/** How many covers shine through the page. */
const MIST = 12

/** What there is to hear, watch and read today. */
export function LiveToday() {
  const { scope: chosen, filter, subscribed, liveLayout } = useTodayUi()
  const [first] = useState(() => useSettings.getState().s.homeTab)
  const scope = chosen ?? first
  const look = liveLayout[scope]
  const w = useFeedWidth('live')
  traceMark('首页 算瀑布流')
  const { cards, hasSubs } = useLiveFeed({ scope, filter, subscribed, w })
  traceMark('首页 瀑布流算完')
  useEffect(() => traceMark('首页 画到屏幕上'), [])
  const mist = useMemo(
    () => cards.flatMap(({ look }) => coverUriOf(look) ?? []).slice(0, MIST),
    [cards],
  )

  const content = {
    cards,
    header: <LiveHeader scope={scope} look={look} />,
    empty: scope === 'subs' && !hasSubs ? <NoSubs /> : null,
  }
  return (
    <Screen
      code="H64"
      backdrop={<PageBackdrop mist={mist} />}
      list={frame =>
        look === 'list' ? (
          <FeedRows {...content} {...frame} scope={scope} />
        ) : (
          <FeedColumns {...content} {...frame} w={w} />
        )
      }
      chrome={<FeedChrome cards={cards} />}
    />
  )
}

function NoSubs() {
  const setScope = useTodayUi(state => state.setScope)
  return (
    <View testID="feed.noSubs" style={styles.noSubs}>
      <TaText
        style={{ family: 'cn', size: 15, weight: 400, lineHeight: 'normal', color: 'skin.text2' }}
      >
        还没有订阅
      </TaText>
      <Button
        variant="outline"
        height={40}
        icon="search"
        label="去推荐看看"
        tap={{ onPress: () => setScope('rec') }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  noSubs: { alignItems: 'center', gap: 16, marginTop: 96 },
})
