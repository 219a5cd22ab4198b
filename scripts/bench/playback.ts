import type { Page } from '@playwright/test'
import { installEar } from '../../tests/browser/fixtures/audio/ear'
import { openLab } from '../../tests/browser/open-lab'
import type { BenchRow } from './types'

const ROUNDS = 25

/**
 * Measures the time from a tap on a downloaded episode to its first sound. It is half an hour long
 * and has 1,800 lines. Compares it with an audio element that plays the same file.
 */
export async function benchPlayback(page: Page): Promise<BenchRow[]> {
  // tsx wraps named functions in a helper of this name.
  await page.addInitScript('globalThis.__name = named => named')
  await page.addInitScript(installEar)
  await openLab(page, 'playback')
  await page.evaluate(() => playback.addFeed('https://radio.example/feed.xml'))
  await page.getByRole('button', { name: 'Keep 長い階段' }).click()
  const itemKey = 'rss:https://radio.example/feed.xml#long'
  await page.waitForFunction(key => playback.keptAudio(key) !== null, itemKey)
  // The lines are analysed the first time.
  await page.getByRole('button', { name: 'Play 長い階段' }).click()
  await page.waitForFunction(() => playback.usePlayback.getState().cues.length > 0)
  const rounds = await page.evaluate(measure, { itemKey, rounds: ROUNDS })
  const ours = trimmedMean(rounds.map(round => round.ours))
  const bare = trimmedMean(rounds.map(round => round.bare))
  return [{ name: 'tap to first sound, to a bare audio element', ours, bare, maxRatio: 1.2 }]
}

/**
 * Returns the mean without the slowest and the fastest fifth. Audio is output in blocks of 9 ms, so
 * a median would jump from one block to the next.
 */
function trimmedMean(values: number[]) {
  const fifth = Math.floor(values.length / 5)
  const kept = values.sort((a, b) => a - b).slice(fifth, values.length - fifth)
  return kept.reduce((sum, value) => sum + value) / kept.length
}

/** Runs in the page, so it can only use what is inside it. */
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
