// These change the address before the router reads it.
import '@/platform/shares'
import '@/nav/home-tab'
// A tapped notice that opens the app is told of as soon as this script has run.
import '@/platform/notifications'
import { databases } from '@/platform/database'
import { fonts } from '@/platform/fonts'
import { standsAlone } from './stands-alone'
import { openApp } from './storage'

databases.warmUp()
fonts.register()
// Only browsers know by now which page it is.
if (globalThis.location && !standsAlone(location.pathname)) openApp()
