import { test as base } from '@playwright/test'

export * from '@playwright/test'

type Options = {
  /** Whether the app fetches its dictionaries ahead, for lines without a network. */
  fetchesAhead: boolean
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
  context: async ({ context, fetchesAhead }, use) => {
    // The test before may have ended without a network.
    await context.setOffline(false)
    if (!fetchesAhead) await context.addInitScript(dontFetchAhead)
    await use(context)
  },
})

function dontFetchAhead(): void {
  const fetchNow = window.fetch
  window.fetch = (input, init) =>
    init?.priority === 'low' ? Promise.resolve(new Response()) : fetchNow(input, init)
}
