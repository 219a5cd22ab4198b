import type { Page } from '@playwright/test'
import type { BenchRow } from './types'

/** As a quick flick scrolls, in pixels. */
const PER_SECOND = 3000
const SECONDS = 8

/** Frames that come later than the display could show them, while a list of 2,000 rows scrolls. */
export async function benchLongList(page: Page): Promise<BenchRow[]> {
  await page.setViewportSize({ width: 393, height: 852 })
  await page.getByTestId('row.shell').first().waitFor()
  const { late, all } = await page.evaluate(measure, { perSecond: PER_SECOND, seconds: SECONDS })
  const name = 'late frames while a list of 2,000 rows scrolls, to all frames'
  return [{ name, ours: late, bare: all, unit: 'frames', ratio: late / all, aim: 0.02 }]
}

/**
 * Runs in the page, which has nothing but what stands inside. It holds no named functions, for
 * the tool that runs this file would wrap them in a helper that the page lacks.
 */
async function measure({ perSecond, seconds }: { perSecond: number; seconds: number }) {
  const list = document.querySelector('[data-testid="long-list"]')!
  const clock = {
    /** The time between each two frames of a while. */
    async frames(lengthMs: number, draw: (passedMs: number) => void) {
      const times = [await this.frame()]
      while (times.at(-1)! - times[0]! < lengthMs) {
        draw(times.at(-1)! - times[0]!)
        times.push(await this.frame())
      }
      return times.slice(1).map((time, index) => time - times[index]!)
    },
    frame() {
      return new Promise<number>(resolve => requestAnimationFrame(resolve))
    },
  }
  await document.fonts.ready
  const still = (await clock.frames(1000, () => {})).sort((a, b) => a - b)
  const usual = still[Math.floor(still.length / 2)]!
  const scrolling = await clock.frames(seconds * 1000, passedMs => {
    list.scrollTop = (passedMs / 1000) * perSecond
  })
  return { late: scrolling.filter(gap => gap > 1.5 * usual).length, all: scrolling.length }
}
