import type { Browser } from '@playwright/test'
import type { BenchRow } from './types'

const ROUNDS = 7

type Moments = { toolkit: number; sqlite: number; screen: number }

/** Runs in the page, before its own scripts: notes when the toolkit, SQLite and the app are there. */
function watchDrawing() {
  globalThis.moments = {}
  const instantiate = WebAssembly.instantiateStreaming
  WebAssembly.instantiateStreaming = async (...program) => {
    const instance = await instantiate(...program)
    moments.sqlite = performance.now()
    return instance
  }
  new MutationObserver(() => {
    if (!moments.toolkit && document.querySelector('#root > *')) moments.toolkit = performance.now()
    if (!moments.screen && document.querySelector('[data-testid="opening"]')) {
      requestAnimationFrame(() => {
        moments.screen = performance.now()
      })
    }
  }).observe(document, { childList: true, subtree: true })
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

declare global {
  var moments: Partial<Moments>
}

/**
 * From opening the address again to the first screen, beside the time in which the bare toolkit
 * draws anything and the bare SQLite library is loaded.
 */
export async function benchFirstScreen(browser: Browser, address: string): Promise<BenchRow> {
  const page = await browser.newPage({ viewport: { width: 393, height: 852 } })
  await page.addInitScript(watchDrawing)
  const rounds: Moments[] = []
  for (let round = 0; round <= ROUNDS; round++) {
    await page.goto(address)
    await page.waitForFunction(() => moments.screen !== undefined)
    rounds.push((await page.evaluate(() => moments)) as Moments)
  }
  await page.close()
  // The first visit also fills the browser's cache and makes the tables.
  rounds.shift()
  const ours = median(rounds.map(round => round.screen))
  const bare = median(rounds.map(round => Math.max(round.toolkit, round.sqlite)))
  const name = 'first screen, to the bare toolkit and SQLite'
  return { name, ours, bare, unit: 'ms', ratio: ours / bare, aim: 1.3 }
}
