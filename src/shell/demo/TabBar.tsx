import { StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { layout, radius, shadow } from '@/design/tokens'
import type { TabName } from '@/nav/codes'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Glass } from '@/player/chrome/frame/Glass'

const TABS = [
  { key: 'today', label: '今天', icon: 'tabToday' },
  { key: 'subs', label: '订阅', icon: 'tabShows' },
  { key: 'saved', label: '收藏', icon: 'saved' },
] as const

type Props = {
  active?: TabName
  taps: Readonly<Record<TabName, ControlTapProps>>
  searchTap: ControlTapProps
  /** The current page is the search. */
  searchActive: boolean
}

/** The tab bar of the designed screens: three tabs and the search. */
export const TabBar = ({ active, taps, searchTap, searchActive }: Props) => (
  <>
    <Glass chrome testID="tabbar.tabs" radius={radius.glass} style={styles.bar}>
      <View role="tablist" aria-label={useAccessibilityLabel('主导航')} style={styles.tabs}>
        {TABS.map(tab => (
          <TabItem key={tab.key} tab={tab} isActive={tab.key === active} tap={taps[tab.key]} />
        ))}
      </View>
    </Glass>
    <SearchBall isActive={searchActive} tap={searchTap} />
  </>
)

type ItemProps = { tab: (typeof TABS)[number]; isActive: boolean; tap: ControlTapProps }

function TabItem({ tab: { icon, label }, isActive, tap }: ItemProps) {
  const { c } = useTheme()
  const color = isActive ? 'text' : 'text2'
  return (
    <Tap
      {...tap}
      role="tab"
      selected={isActive}
      style={[styles.tab, isActive && [styles.active, { backgroundColor: c.navActive }]]}
    >
      <Icon name={icon} size={19} color={color} />
      <TaText wrap="nowrap" style={{ ...(isActive ? typo.tabActive : typo.tab), color }}>
        {label}
      </TaText>
    </Tap>
  )
}

function SearchBall({ isActive, tap }: { isActive: boolean; tap: ControlTapProps }) {
  const filled = { backgroundColor: useTheme().c.text, boxShadow: shadow.glass }
  const button = (
    <Tap {...tap} style={styles.fill}>
      <Icon name="search" size={21} color={isActive ? 'bg' : 'text'} />
    </Tap>
  )
  if (isActive) return <View style={[styles.ball, styles.round, filled]}>{button}</View>
  return (
    <Glass chrome testID="tabbar.search" radius={layout.searchBall / 2} style={styles.ball}>
      {button}
    </Glass>
  )
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: layout.navLeft,
    right: layout.navRight,
    bottom: layout.navBottom,
    height: layout.navHeight + 2,
  },
  tabs: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 4 },
  tab: {
    flex: 1,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: 24,
  },
  active: { marginHorizontal: 4 },
  ball: {
    position: 'absolute',
    right: layout.navLeft,
    bottom: layout.navBottom,
    width: layout.searchBall,
    height: layout.searchBall,
  },
  round: { borderRadius: layout.searchBall / 2 },
  fill: { flex: 1, alignItems: 'center', justifyContent: 'center' },
})
