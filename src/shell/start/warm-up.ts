import { restoreTab } from '@/nav/last-tab'
import { databases } from '@/platform/database'
import { fonts } from '@/platform/fonts'
// Takes what another app has shared out of the address before the router reads that.
import '@/platform/shares'

databases.warmUp()
fonts.register()
restoreTab()
