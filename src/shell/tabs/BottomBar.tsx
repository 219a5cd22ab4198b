import { useIsFocused, useSegments } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import { AuditScope, useAuditOn } from '@/design/audit/measure'
import { useBarHidden } from '@/nav/bar-hidden'
import { FULLSCREEN_ROUTES, HAS_TAB_BAR, ROUTE_OF, type RouteName } from '@/nav/codes'
import { me } from '@/nav/navigate-ops'
import { CHROME } from '@/player/chrome/chrome-audit'
import { useScreenReaderVisibility } from '@/ui/kit/overlays/accessibility-layers'
import { useStandIns } from '../stand-ins'
import { tabTaps, useBarScreenCode, useMini } from './bar-taps'
import { DockBar } from './DockBar'

/** The tab bar and the mini player, hidden on pages that need the whole screen. */
export function BottomBar() {
  const code = useBarScreenCode()
  const [, , route] = useSegments() as readonly string[]
  const isHidden = useBarHidden(({ hidden }) => hidden)
  const Bar = useStandIns(parts => parts.TabsAndMini) ?? TabsAndMini
  const isFocused = useIsFocused()
  const isAudited = useAuditOn()
  const visibilityProps = useScreenReaderVisibility()
  const isFullscreen = FULLSCREEN_ROUTES.some(name => name === route)
  if (isFullscreen || isHidden || (code && !HAS_TAB_BAR.has(code))) return null
  return (
    <AuditScope on={isAudited} value={CHROME}>
      <View testID={isFocused ? 'tabbar' : undefined} {...visibilityProps} style={styles.layer}>
        <Bar />
      </View>
    </AuditScope>
  )
}

/** Pages with the plain look. All others with a tab bar are frosted. */
const PLAIN_PAGES = new Set<RouteName>(['account', 'points', 'search', 'storage'])
const ME_PAGES = new Set<string | undefined>(['settings', 'account', 'storage'])

function TabsAndMini() {
  const code = useBarScreenCode()
  const [, group, route] = useSegments() as readonly string[]
  return (
    <DockBar
      active={ME_PAGES.has(route) ? 'me' : group?.slice(1, -1)}
      taps={{ ...tabTaps(code), me: { code, onPress: me, label: '我的' } }}
      mini={useMini(code)}
      isPagePlain={code !== undefined && PLAIN_PAGES.has(ROUTE_OF[code])}
    />
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
})
