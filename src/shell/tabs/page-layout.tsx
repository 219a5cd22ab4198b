import { useIsFocused } from 'expo-router'
import { type ReactElement, useState } from 'react'
import { Platform } from 'react-native'
import { PageOnShow } from '@/core/db/live-tables'
import { useReturnedFocus } from '@/ui/kit/overlays/held-focus'
import { PageBoundary } from '../error-boundaries'

type Props = { route: { name: string }; children: ReactElement }

/** What lies around each page of the tabs. */
export const pageLayout = (props: Props) => <PageLayout {...props} />

/**
 * After a reload, pages may lie below the one on show. Drawn at once, a player among them would play.
 * On a phone, the page below is seen while the one above it is drawn aside.
 */
function PageLayout({ route, children }: Props) {
  const isFocused = useIsFocused()
  const [isDrawn, setIsDrawn] = useState(isFocused || Platform.OS !== 'web')
  if (isFocused && !isDrawn) setIsDrawn(true)
  useReturnedFocus(isFocused)
  return (
    <PageOnShow value={isFocused}>
      {isDrawn && <PageBoundary route={route}>{children}</PageBoundary>}
    </PageOnShow>
  )
}
