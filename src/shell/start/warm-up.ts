// These two change the URL before the router reads it.
import '@/platform/shares'
import '@/nav/home-tab'
// A tap on a notification that started the app is reported as soon as this script has run.
import '@/platform/notifications'
import { fonts } from '@/platform/fonts'
import { home } from '../home/load-home'
import { opensStorageItself } from './opens-storage-itself'
import { openApp } from './storage'

fonts.register()
// Only browsers know at this point which page is opened.
if (globalThis.location) {
  if (opensStorageItself(location.pathname)) home.load().catch(() => {})
  else openApp()
}
