import { addTab } from '@/nav/home-tab'
import { databases } from '@/platform/database'
import { fonts } from '@/platform/fonts'
// Takes what another app has shared out of the address before the router reads that.
import '@/platform/shares'
import { standsAlone } from './stands-alone'
import { openApp } from './storage'

databases.warmUp()
fonts.register()
addTab()
// Only browsers know by now which page it is.
if (globalThis.location && !standsAlone(location.pathname)) openApp()
