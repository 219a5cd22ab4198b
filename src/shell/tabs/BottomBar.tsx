import { useIsFocused, useSegments } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import { sceneNow, useScene } from '@/core/state/frozen'
import { AuditScope, useAuditOn } from '@/design/audit/measure'
import { useBarHidden } from '@/nav/bar-hidden'
import {
  FULLSCREEN_ROUTES,
  HAS_MINI_PLAYER,
  HAS_TAB_BAR,
  ROUTE_OF,
  type RouteName,
  type ScreenCode,
  TAB_OF,
  type TabName,
} from '@/nav/codes'
import { go, me, tab } from '@/nav/navigate-ops'
import { useScreen } from '@/nav/screen-store'
import type { ControlTapProps } from '@/nav/tap'
import { toggleMiniPlayer, useMiniPlayerView } from '@/playback/queue/mini-player'
import { CHROME } from '@/player/chrome/chrome-audit'
import { MiniPlayer } from '@/player/chrome/frame/MiniPlayer'
import { type ControlName, controlOf } from '@/registry'
import { useReach } from '@/ui/kit/overlays/spoken-layers'
import { DockBar } from './DockBar'
import { TabBar } from './TabBar'

/** Floats over the pages of the tabs, except over those that need the whole screen. */
export function BottomBar() {
  const code = useScreen(({ overlay, page }) => overlay ?? page?.code)
  const [, group, route] = useSegments() as readonly string[]
  const isHidden = useBarHidden(({ hidden }) => hidden)
  const isScene = useScene()
  const isFocused = useIsFocused()
  const isAudited = useAuditOn()
  const reach = useReach()
  const isFullscreen = FULLSCREEN_ROUTES.some(name => name === route)
  if (isFullscreen || isHidden || (code && !HAS_TAB_BAR.has(code))) return null
  return (
    <AuditScope on={isAudited} value={CHROME}>
      <View testID={isFocused ? 'tabbar' : undefined} {...reach} style={styles.layer}>
        {isScene ? (
          <SceneBar code={code} />
        ) : (
          <LiveBar code={code} route={route} tab={group?.slice(1, -1)} />
        )}
      </View>
    </AuditScope>
  )
}

type Props = { code: ScreenCode | undefined }

/** All other pages with the bar have the frosted look. */
const PLAIN_PAGES = new Set<RouteName>(['account', 'points', 'search', 'storage'])
const ME_PAGES = new Set<string | undefined>(['settings', 'account', 'storage'])

type LiveProps = Props & { route: string | undefined; tab: string | undefined }

function LiveBar({ code, route, tab }: LiveProps) {
  return (
    <DockBar
      active={ME_PAGES.has(route) ? 'me' : tab}
      taps={{ ...tabTaps(code), me: { code, onPress: me, label: '我的' } }}
      mini={useMini(code)}
      isOnPlain={code !== undefined && PLAIN_PAGES.has(ROUTE_OF[code])}
    />
  )
}

function SceneBar({ code }: Props) {
  const mini = useMini(code)
  return (
    <>
      {/* Designed without a picture and a second line. */}
      {mini && <MiniPlayer {...mini} art={undefined} sub={undefined} progress={undefined} />}
      <TabBar
        active={code && TAB_OF[code]}
        taps={tabTaps(code)}
        searchTap={slotTap(code, 'tab.search', () => go('H04'))}
        searchActive={code === 'H04'}
      />
    </>
  )
}

const nothing = () => {}

const tabTaps = (code: ScreenCode | undefined): Record<TabName, ControlTapProps> => ({
  today: slotTap(code, 'tab.today', () => tab('today')),
  subs: slotTap(code, 'tab.subs', () => tab('subs')),
  saved: slotTap(code, 'tab.saved', () => tab('saved')),
})

/** A place in the bar leads where the page's table says; without a word from it, to its own page. */
function slotTap(
  code: ScreenCode | undefined,
  k: ControlName,
  openPage: () => void,
): ControlTapProps {
  if (!code) return {}
  const row = controlOf(code, k)
  if (row?.kind === 'state') return { code, k, onPress: nothing }
  // The new user's home asks for a sign-in first. Users of the live app have that behind them.
  const isAnswered = row?.target === 'H56b' && !sceneNow()
  return { code, k, onPress: row && !isAnswered ? undefined : openPage }
}

/** What plays, on pages that leave room for it. */
function useMini(code: ScreenCode | undefined) {
  const view = useMiniPlayerView()
  if (!view || !code || !HAS_MINI_PLAYER.has(code)) return undefined
  const canToggle = controlOf(code, 'mini.toggle')?.kind === 'state'
  return {
    ...view,
    bodyTap: { code, k: 'mini.open' as const, params: { id: view.itemKey } },
    toggleTap: {
      code,
      k: 'mini.toggle' as const,
      onPress: canToggle ? () => toggleMiniPlayer(view) : nothing,
      labelOverride: view.playing ? '暂停' : '播放',
    },
  }
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
})
