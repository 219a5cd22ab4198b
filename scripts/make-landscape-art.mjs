// Renders the backgrounds of the landscape subtitles: node scripts/make-landscape-art.mjs
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from './steps/install.mjs'
import { root } from './steps/run.mjs'

/** Sizes in design pixels. Soft pictures need only one pixel for each. */
const PICTURES = [
  { name: 'komorebi-bg', width: 852, height: 393, ratio: 1 },
  { name: 'komorebi-leaves-far', width: 661, height: 551, ratio: 1 },
  { name: 'komorebi-leaves', width: 661, height: 551, ratio: 1.5 },
  { name: 'radio-bg', width: 852, height: 393, ratio: 1 },
  { name: 'radio-knob', width: 240, height: 240, ratio: 2 },
]

const browser = await chromium.launch({ executablePath: findChromium() ?? undefined })
for (const { name, width, height, ratio } of PICTURES) {
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: ratio })
  const svg = readFileSync(join(root, `scripts/make-art/landscape/${name}.svg`), 'utf8')
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`)
  await page.screenshot({ path: join(root, `assets/landscape/${name}.png`), omitBackground: true })
}
await browser.close()
