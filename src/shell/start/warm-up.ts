// These change the address before the router reads it.
import '@/platform/shares'
import '@/nav/home-tab'
// A tapped notice that opens the app is told of as soon as this script has run.
import '@/platform/notifications'
import { fonts } from '@/platform/fonts'
import { home } from '../home/load-home'
import { standsAlone } from './stands-alone'
import { openApp } from './storage'

fonts.register()
// Only browsers know by now which page it is.
if (globalThis.location) {
  if (standsAlone(location.pathname)) home.load().catch(() => {})
  else openApp()
}
