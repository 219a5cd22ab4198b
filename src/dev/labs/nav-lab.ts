import { appRouter } from '@/nav/app-router'
import { focusedPage } from '@/nav/nav-state'
import * as operations from '@/nav/navigate-ops'

/** Navigation as the browser tests call it, by `page.evaluate`, on every page. */
const navigation = {
  ...operations,
  page: () => focusedPage(appRouter.state()),
}

declare global {
  var nav: typeof navigation
}

globalThis.nav = navigation
