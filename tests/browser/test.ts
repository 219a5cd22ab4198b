import { test as base } from '@playwright/test'
import { LANG_PACKS } from '../../src/core/lang/packs'
import { featuredOf } from '../../src/feeds/recs/featured'

export * from '@playwright/test'

const RECOMMENDED = LANG_PACKS.flatMap(({ id }) => featuredOf(id)).map(({ url }) => url)

type Options = {
  /** Whether the app fetches its dictionaries ahead, for lines without a network. */
  fetchesAhead: boolean
  /** Whether the shows that the app recommends answer. They stay on their way otherwise. */
  recommends: boolean
}

type WorkerOptions = {
  /**
   * Whether tests run in one window after another's data is deleted. Most of what a test costs is
   * the app's scripts, which a new window would compile anew. Fonts and files stay in its memory.
   */
  reuseContext: boolean
}

export const test = base.extend<Options, WorkerOptions>({
  reuseContext: [true, { scope: 'worker' }],
  // Few tests open a line, and these dictionaries are 43 MB.
  fetchesAhead: [false, { option: true }],
  // Every user's first page asks for fifteen of them, and few tests look at one.
  recommends: [false, { option: true }],
  context: async ({ context, fetchesAhead, recommends }, use) => {
    // The test before may have ended without a network.
    await context.setOffline(false)
    if (!fetchesAhead) await context.addInitScript(dontFetchAhead)
    if (!recommends) await context.addInitScript(dontRecommend, RECOMMENDED)
    await use(context)
  },
})

function dontFetchAhead(): void {
  const fetchNow = window.fetch
  window.fetch = (input, init) =>
    init?.priority === 'low' ? Promise.resolve(new Response()) : fetchNow(input, init)
}

function dontRecommend(shows: string[]): void {
  const fetchNow = window.fetch
  const relayed = new Set(shows.map(url => `/relay?url=${encodeURIComponent(url)}`))
  window.fetch = (input, init) =>
    relayed.has(String(input)) ? new Promise(() => {}) : fetchNow(input, init)
}
