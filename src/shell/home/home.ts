// All that works on the user's data and stands around the pages, with the first page of the tabs. In
// the browser it is a script of its own: the welcome of a new user does without.

// The database's engine gets ready while the rest of this code is read.
import './warm-up-database'
import '@/platform/fonts/slices'
import { ContentTitle } from '@/nav/content-title'
import { contentTitle } from '@/nav/window-title'

// With an import, it would be in every build.
if (process.env.EXPO_PUBLIC_DIAG === '1') require('@/dev/labs/shell-lab')

export { needsWelcomeNow } from '@/screens/onboarding/welcome-state'
export { TodayScreen } from '@/screens/today/TodayScreen'
export { ensureLiveMode } from '../live-mode'
export { OverlayHost } from '../OverlayHost'
export { openStorage, setAside } from '../start/open-storage'
export { TabStackLayout } from '../tabs/TabStackLayout'
export { TabsLayout } from '../tabs/TabsLayout'

contentTitle.bring(ContentTitle)
