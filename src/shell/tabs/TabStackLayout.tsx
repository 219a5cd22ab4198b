import { Stack } from 'expo-router'
import { useFrozen } from '@/core/state/frozen'
import { FULLSCREEN_ROUTES, ID_ROUTES } from '@/nav/codes'
import { pageLayout } from './page-layout'

const FULLSCREEN_PAGES = new Set<string>(
  FULLSCREEN_ROUTES.map(route => (ID_ROUTES.has(route) ? `${route}/[id]` : route)),
)

/** The pages of one tab. `segment` is the tab's name in URLs, such as "(subs)". */
export function TabStackLayout({ segment }: { segment: string }) {
  const frozen = useFrozen()
  return (
    <Stack
      initialRouteName={segment.slice(1, -1)}
      screenLayout={pageLayout}
      screenOptions={({ route }) => ({
        headerShown: false,
        animation: frozen ? 'none' : transitionOf(route.name),
        gestureEnabled: !FULLSCREEN_PAGES.has(route.name),
        orientation: route.name === 'player/[id]' ? 'all' : 'portrait_up',
      })}
    />
  )
}

function transitionOf(page: string) {
  if (FULLSCREEN_PAGES.has(page)) return 'slide_from_bottom'
  return page === 'search' ? 'fade' : 'default'
}
