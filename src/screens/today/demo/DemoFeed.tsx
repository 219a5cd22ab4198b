import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { controlOf } from '@/registry'
import { useDemo } from '@/scenes/demo'
import { useNamedGroup } from '@/ui/kit/named-group'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { FilterChip } from '@/ui/kit/tags'
import { FeedChrome } from '../FeedChrome'
import type { FeedCardView } from '../model/card'
import { FEED_FILTERS, FEED_SCOPES } from '../model/feed-texts'
import { useTodayUi } from '../today-ui'
import { demoFeed } from './demo-feed'
import { useDemoTodayUi } from './demo-today-ui'
import { FeedCard } from './FeedCard'
import { TodayBar } from './TodayBar'

const SIDE = 16
const GAP = 12

/** The designed feed: recommendations and new items in two columns. */
export function DemoFeed() {
  const world = useDemo()
  const w = Math.floor((useWindowDimensions().width - 2 * SIDE - GAP) / 2)
  const { scope, filter, setScope, setFilter } = useTodayUi()
  const { hidden, subscribed, hide, unhide } = useDemoTodayUi()
  const shownScope = scope ?? 'rec'
  const columns = demoFeed(world, { scope: shownScope, filter, hidden, subscribed, w })
  return (
    <Screen
      code="H64"
      bottomInset={170}
      chrome={
        <>
          <BottomFade height={170} />
          <FeedChrome cards={columns.flat()} onHide={hide} onUndo={unhide} />
        </>
      }
    >
      <TodayBar view="feed" />
      <View role="group" aria-label={useAccessibilityLabel('内容范围')} style={styles.scopes}>
        {FEED_SCOPES.map(({ key, label }) => (
          <ScopeTab
            key={key}
            label={label}
            on={key === shownScope}
            tap={{ k: `scope.${key}`, onPress: () => setScope(key) }}
          />
        ))}
      </View>
      <View role="group" aria-label={useAccessibilityLabel('内容类型')} style={styles.filters}>
        {FEED_FILTERS.map(({ key, label }) => (
          <FilterChip
            key={key}
            label={label}
            on={key === filter}
            tap={{ k: `filter.${key}`, onPress: () => setFilter(key) }}
          />
        ))}
      </View>
      <View {...useNamedGroup('内容瀑布流')} style={styles.columns}>
        {columns.map((cards, column) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: there are always the same two columns
          <View key={column} style={styles.column}>
            {cards.map(card => (
              <Card key={card.key} card={card} w={w} />
            ))}
          </View>
        ))}
      </View>
    </Screen>
  )
}

type ScopeTabProps = { label: string; on: boolean; tap: ControlTapProps }

function ScopeTab({ label, on, tap }: ScopeTabProps) {
  const { c } = useTheme()
  return (
    <Tap {...tap} selected={on} box={{ h: layout.hit }} style={styles.scope}>
      <TaText
        wrap="nowrap"
        style={{
          family: 'cn',
          size: 16,
          weight: on ? 700 : 400,
          color: on ? 'text' : 'text2',
        }}
      >
        {label}
      </TaText>
      <View style={[styles.underline, on && { backgroundColor: c.text }]} />
    </Tap>
  )
}

function Card({ card, w }: { card: FeedCardView; w: number }) {
  const isMenuOpen = useTodayUi(state => state.menu === card.key)
  const openMenu = useTodayUi(state => state.openMenu)
  const markSubscribed = useDemoTodayUi(state => state.markSubscribed)
  const { look, title, source, showTitle, unread, subscribe, params, slot } = card
  const nameOf = (part: string) => controlOf('H64', `card.${slot}.${part}`)?.name
  return (
    <FeedCard
      {...look}
      w={w}
      title={title}
      source={source}
      unread={unread}
      menuOpen={isMenuOpen}
      openTap={{ k: nameOf('open'), params, labelOverride: `打开：${title}` }}
      titleTap={{ k: nameOf('title'), params }}
      moreTap={{
        k: nameOf('more'),
        labelOverride: `更多：${title}`,
        onPress: () => openMenu(card.key),
      }}
      subscribe={
        subscribe && {
          label: subscribe.done ? '已订阅' : '订阅',
          done: subscribe.done,
          tap: {
            k: nameOf('sub'),
            labelOverride: `订阅 ${showTitle}`,
            onPress: () => markSubscribed(card.key),
          },
        }
      }
    />
  )
}

const styles = StyleSheet.create({
  scopes: { flexDirection: 'row', gap: 24, marginTop: 4, marginHorizontal: 20 },
  scope: { justifyContent: 'center' },
  underline: { height: 2, marginTop: 4, borderRadius: 1 },
  filters: { flexDirection: 'row', gap: 8, marginTop: 4, marginHorizontal: 16 },
  columns: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: GAP,
    margin: SIDE,
    marginBottom: 0,
  },
  column: { gap: 16 },
})
