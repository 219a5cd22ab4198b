import {
  DarkTheme,
  DefaultTheme,
  ThemeProvider as NavigationTheme,
  Stack,
  useSegments,
} from 'expo-router'
import { StatusBar } from 'expo-status-bar'
import { useEffect, useMemo } from 'react'
import { GestureHandlerRootView } from 'react-native-gesture-handler'
import { showDiag } from '@/core/diag'
import { refreshUnreachableHosts } from '@/core/net/unreachable-hosts'
import { useFrozen } from '@/core/state/frozen'
import { ThemeProvider, useTheme } from '@/design/theme'
import { useAppRouter } from '@/nav/app-router'
import { useBackButton } from '@/nav/back-button'
import { OverlayHost } from './OverlayHost'
import { Routines } from './Routines'
import { StorageGate } from './start/StorageGate'
import { UnsavedNotice } from './start/UnsavedNotice'
import { enterScreen } from './telemetry/phone'

// With an import, they would be in every build.
if (process.env.EXPO_PUBLIC_DIAG === '1') {
  require('@/dev/nav-lab')
  require('@/dev/shell-lab')
}

void refreshUnreachableHosts()

export function RootLayout() {
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <ThemeProvider name="system">
        <Pages />
      </ThemeProvider>
    </GestureHandlerRootView>
  )
}

function Pages() {
  const segments: readonly string[] = useSegments()
  const route = segments.join('/')
  useEffect(() => enterScreen(route), [route])
  useAppRouter()
  useBackButton()
  const pages = <PageStack turns={segments[0] === '(tabs)' && segments.includes('player')} />
  // The developer pages open the storage themselves, also in ways in which it must fail.
  if (segments[0] === 'dev') return pages
  return (
    <StorageGate>
      <Routines />
      {pages}
      <OverlayHost />
      <UnsavedNotice />
    </StorageGate>
  )
}

/** With `turns`, the pages of the tabs turn with the phone. */
function PageStack({ turns }: { turns: boolean }) {
  const { name, c } = useTheme()
  const frozen = useFrozen()
  const theme = useMemo(() => {
    const base = name === 'dark' ? DarkTheme : DefaultTheme
    return { ...base, colors: { ...base.colors, background: c.bg } }
  }, [name, c])
  return (
    <NavigationTheme value={theme}>
      <StatusBar hidden={frozen} />
      <Stack
        screenOptions={{
          headerShown: false,
          orientation: 'portrait_up',
          animation: frozen ? 'none' : 'default',
        }}
      >
        <Stack.Screen name="index" />
        <Stack.Screen
          name="(tabs)"
          options={{ gestureEnabled: false, orientation: turns ? 'all' : 'portrait_up' }}
        />
        <Stack.Screen name="onboarding" />
        <Stack.Protected guard={showDiag}>
          <Stack.Screen name="dev/[page]" />
          <Stack.Screen name="screen/[code]" options={{ animation: 'none' }} />
        </Stack.Protected>
      </Stack>
    </NavigationTheme>
  )
}
