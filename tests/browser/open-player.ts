import { installEar } from './fixtures/audio/ear'
import { installMediaKeys } from './fixtures/audio/media-keys'
import { openLab } from './open-lab'
import { RADIO } from './shows'
import type { Page } from './test'

/**
 * Opens the bare player with the episodes of a feed. Needs `bypassCSP`: the app's content security
 * policy would block the audio worklet with which `ear` listens.
 */
export async function openPlayer(page: Page, feed = RADIO): Promise<void> {
  await page.addInitScript(installEar)
  await page.addInitScript(installMediaKeys)
  await openLab(page, 'playback')
  await page.evaluate(async feed => {
    playback.useSettings.getState().set({ speed: 1 })
    await playback.addFeed(feed)
    await ear.open()
  }, feed)
}
