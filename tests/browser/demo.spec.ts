import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { readSettings } from '../../services/settings'
import { demo, noInternet } from '../world/demo/demo'
import { startInWorld } from '../world/host'
import { mailbox, receiveCode } from '../world/mailbox'
import { signIn } from './sign-in'
import { expect, test } from './test'

test.use({
  recommends: true,
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names from the pattern
  baseURL: async ({}, use) => {
    const dataFolder = mkdtempSync(join(tmpdir(), 'tavolin-demo-'))
    const webFolder = process.env.TAVOLIN_WEB ?? 'dist/diag'
    const host = await startInWorld(
      { ...readSettings({}), port: 0, webFolder, dataFolder },
      { sites: { ...demo, ...mailbox }, resolve: noInternet, sendCode: receiveCode },
    )
    await use(`http://localhost:${host.port}`)
    await host.close()
    rmSync(dataFolder, { recursive: true })
  },
})

test('in the demo, a new user studies a recommended show', async ({ page }) => {
  await page.goto('/')
  await signIn(page)
  await page.getByRole('link', { name: '打开节目：となりの台所ラジオ' }).click()
  await page.getByRole('link', { name: /引っ越しの話/ }).click()
  await page.getByRole('button', { name: '字幕学习' }).click()
  const line = page.getByTestId('sentence.card')
  // Playback has started.
  await expect(line).toContainText('ひっこし')
  await expect(line).toContainText('嗯，今天呢，我想聊聊搬家的事。')
})
