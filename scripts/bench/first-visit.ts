import type { Browser } from '@playwright/test'
import { PHONE, slowProcessor } from './phone'
import type { BenchRow } from './types'

const ROUNDS = 5
/** 4 Mbit/s, as on a phone on the move. */
const NETWORK = {
  offline: false,
  latency: 150,
  downloadThroughput: 500_000,
  uploadThroughput: 125_000,
}

type Moments = { toolkit: number; welcome: number }

declare global {
  var visit: Partial<Moments>
}

/** Runs in the page before its own scripts. Records when the toolkit and the welcome appear. */
function watchWelcome() {
  globalThis.visit = {}
  new MutationObserver(() => {
    if (!visit.toolkit && document.querySelector('#root > *')) visit.toolkit = performance.now()
    if (!visit.welcome && document.querySelector('[role=radio]')) {
      requestAnimationFrame(() => {
        visit.welcome ??= performance.now()
      })
    }
  }).observe(document, { childList: true, subtree: true })
}

async function visitOnce(browser: Browser, address: string): Promise<Moments> {
  const context = await browser.newContext(PHONE)
  const page = await context.newPage()
  const devtools = await slowProcessor(page)
  await devtools.send('Network.emulateNetworkConditions', NETWORK)
  await page.addInitScript(watchWelcome)
  await page.goto(address, { waitUntil: 'commit' })
  await page.waitForFunction(() => visit.welcome !== undefined)
  const moments = (await page.evaluate(() => visit)) as Moments
  await context.close()
  return moments
}

/**
 * Measures the time from a first visit until the choice of languages is drawn, on a slow phone.
 * Compares it with the time until the bare toolkit draws anything.
 */
export async function benchFirstVisit(browser: Browser, address: string): Promise<BenchRow[]> {
  const visits: Moments[] = []
  for (let round = 0; round < ROUNDS; round++) visits.push(await visitOnce(browser, address))
  visits.sort((a, b) => a.welcome / a.toolkit - b.welcome / b.toolkit)
  const { welcome: ours, toolkit: bare } = visits[Math.floor(ROUNDS / 2)]!
  const name = 'first visit on a slow phone, to the bare toolkit'
  return [{ name, ours, bare, maxRatio: 1.3 }]
}
