import type { Page } from '@playwright/test'
import { installEar } from '../../tests/browser/fixtures/audio/ear'
import type { BenchRow } from './types'

const ROUNDS = 25

/**
 * From the tap on a downloaded episode of half an hour and 1,800 lines to its first sound, beside
 * an audio element that is given the same file.
 */
export async function benchPlayback(page: Page): Promise<BenchRow[]> {
  // The tool that runs this file wraps named functions in a helper of this name.
  await page.addInitScript('globalThis.__name = named => named')
  await page.addInitScript(installEar)
  await page.reload()
  await page.getByTestId('player').waitFor()
  await page.evaluate(() => playback.addFeed('https://radio.example/feed.xml'))
  await page.getByRole('button', { name: 'Keep 長い階段' }).click()
  const itemKey = 'rss:https://radio.example/feed.xml#long'
  await page.waitForFunction(key => playback.keptAudio(key) !== null, itemKey)
  // The first time, the lines are analysed.
  await page.getByRole('button', { name: 'Play 長い階段' }).click()
  await page.waitForFunction(() => playback.usePlayback.getState().cues.length > 0)
  const rounds = await page.evaluate(measure, { itemKey, rounds: ROUNDS })
  const ours = usual(rounds.map(round => round.ours))
  const bare = usual(rounds.map(round => round.bare))
  const name = 'tap to first sound, to a bare audio element'
  return [{ name, ours, bare, unit: 'ms', ratio: ours / bare, aim: 1.2 }]
}

/**
 * Without the slowest and the fastest fifth. Sound is put out in pieces of 9 ms, so that a median
 * would jump from one piece to the next.
 */
function usual(values: number[]) {
  const fifth = Math.floor(values.length / 5)
  const kept = values.sort((a, b) => a - b).slice(fifth, values.length - fifth)
  return kept.reduce((sum, value) => sum + value) / kept.length
}

/** Runs in the page, which has nothing but what stands inside. */
async function measure({ itemKey, rounds }: { itemKey: string; rounds: number }) {
  await ear.open()
  const listen = async (start: () => void) => {
    await new Promise(resolve => setTimeout(resolve, 500))
    ear.take()
    const startedMs = ear.now()
    start()
    return (await ear.hearFirst()) - startedMs
  }
  const figures: { ours: number; bare: number }[] = []
  for (let round = 0; round < rounds; round++) {
    await playback.startOver(itemKey)
    const button = document.querySelector<HTMLElement>('[aria-label="Play 長い階段"]')!
    const ours = await listen(() => button.click())
    await playback.startOver(itemKey)

    const element = new Audio()
    const bare = await listen(async () => {
      const { url } = await playback.files.openUrl(playback.keptAudio(itemKey)!)
      element.src = url
      element.play()
    })
    element.pause()
    figures.push({ ours, bare })
  }
  return figures
}
