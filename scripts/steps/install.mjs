// Installs what is missing: the packages, and a browser for the browser tests.
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fingerprint, isFresh, markFresh } from './fingerprint.mjs'
import { mustRun, runStep } from './run.mjs'

const PACKAGES_STAMP = 'node_modules/.installed-from'
const OLDEST_NODE = 20

export async function ensurePackages() {
  if (Number.parseInt(process.versions.node, 10) < OLDEST_NODE) {
    console.log(`Node.js ${OLDEST_NODE} or newer is needed, this is ${process.version}.`)
    process.exit(1)
  }
  const print = fingerprint(['package-lock.json'], process.version)
  if (isFresh(PACKAGES_STAMP, print)) return
  await mustRun('Installing packages', ['npm', 'ci', '--no-audit', '--no-fund'], { fetches: true })
  markFresh(PACKAGES_STAMP, print)
}

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']

/** The browser named in CHROMIUM, else the first one found on PATH, else null. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = BROWSERS.flatMap(name => folders.map(folder => join(folder, name)))
  return places.find(place => existsSync(place)) ?? null
}

/** Resolves to the browser's path, or null with a line that says what to install. */
export async function ensureChromium() {
  const found = findChromium()
  if (found) return found
  const isRootOnDebian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
  if (isRootOnDebian) {
    await runStep('Refreshing the list of Debian packages', ['apt-get', 'update'], {
      fetches: true,
    })
    await runStep('Installing Chromium', ['apt-get', 'install', '-y', 'chromium'], {
      fetches: true,
      env: { DEBIAN_FRONTEND: 'noninteractive' },
    })
    const installed = findChromium()
    if (installed) return installed
  }
  console.log(
    '  No Chromium here: install it, or name its path in CHROMIUM, to run the browser tests.',
  )
  return null
}
