import { Stack, useSegments } from 'expo-router'
import { ThemeProvider } from '@/design/theme'
import { showDiag } from '@/dev/diag'
import { StorageGate } from './start/StorageGate'
import { UnsavedNotice } from './start/UnsavedNotice'

export function RootLayout() {
  return (
    <ThemeProvider name="system">
      <Pages />
    </ThemeProvider>
  )
}

function Pages() {
  const pages = (
    <Stack screenOptions={{ headerShown: false }}>
      <Stack.Protected guard={showDiag}>
        <Stack.Screen name="dev/[page]" />
      </Stack.Protected>
    </Stack>
  )
  // The developer pages open the storage themselves, also in ways in which it must fail.
  if (useSegments()[0] === 'dev') return pages
  return (
    <StorageGate>
      {pages}
      <UnsavedNotice />
    </StorageGate>
  )
}
