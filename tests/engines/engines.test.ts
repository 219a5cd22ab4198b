import { mkdirSync, writeFileSync } from 'node:fs'
import { afterEach, beforeEach, it, onTestFinished } from 'vitest'
import { startServers } from '../browser/servers'
import { openFirefox } from './firefox'
import { walk } from './road'
import { openWebKit } from './webkit'

const PICTURES = 'test-results/engines'

let address: string
let goOffline: () => Promise<void>

beforeEach(async () => {
  const servers = await startServers({
    port: Number(process.env.TEST_PORT ?? 4180),
    webFolder: process.env.TAVOLIN_WEB ?? 'dist/diag',
  })
  let closing: Promise<void> | undefined
  address = servers.address
  goOffline = () => {
    closing ??= servers.close()
    return closing
  }
})
afterEach(() => goOffline())

it.each([
  ['Firefox', openFirefox],
  ['WebKit', openWebKit],
])('the main road in %s', async (name, open) => {
  const browser = await open()
  onTestFinished(browser.close)
  try {
    await walk(browser, address, goOffline)
  } catch (error) {
    mkdirSync(PICTURES, { recursive: true })
    writeFileSync(`${PICTURES}/${name}.png`, await browser.picture())
    throw error
  }
})
