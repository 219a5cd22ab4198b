// Installs what is missing: the packages, and a browser for the browser tests.
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fingerprint, isFresh, markFresh } from './fingerprint.mjs'
import { mustRun, runStep } from './run.mjs'

const PACKAGES_STAMP = 'node_modules/.installed-from'
const OLDEST_NODE = '20.19.4'

export async function ensurePackages() {
  if (process.versions.node.localeCompare(OLDEST_NODE, 'en', { numeric: true }) < 0) {
    console.log(`Node.js ${OLDEST_NODE} or newer is needed, this is ${process.version}.`)
    process.exit(1)
  }
  const print = fingerprint(['package-lock.json', 'patches'], process.version)
  if (isFresh(PACKAGES_STAMP, print)) return
  await mustRun('Installing packages', ['npm', 'ci', '--include=dev', '--no-audit', '--no-fund'], {
    fetches: true,
  })
  markFresh(PACKAGES_STAMP, print)
}

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']

/** Where the first of these programs lies that is on PATH, or null. */
function findProgram(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = names.flatMap(name => folders.map(folder => join(folder, name)))
  return places.find(place => existsSync(place)) ?? null
}

/** Does nothing where it can't: on other systems, and for other users than root. */
async function installFromDebian(title, packages) {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return
  await runStep('Refreshing the list of Debian packages', ['apt-get', 'update'], { fetches: true })
  await runStep(title, ['apt-get', 'install', '-y', ...packages], {
    fetches: true,
    env: { DEBIAN_FRONTEND: 'noninteractive' },
  })
}

/** The browser named in CHROMIUM, else the first one found on PATH, else null. */
export const findChromium = () => process.env.CHROMIUM || findProgram(...BROWSERS)

/** Chromium without windows needs a fifth less of the processor. */
export const findWindowless = () =>
  process.env.CHROMIUM || findProgram('chromium-headless-shell', ...BROWSERS)

/** Resolves to the browser's path, or null with a line that says what to install. */
export async function ensureChromium() {
  const found = findChromium()
  if (found) return found
  await installFromDebian('Installing Chromium', ['chromium', 'chromium-headless-shell'])
  const installed = findChromium()
  if (!installed) {
    console.log(
      '  No Chromium here: install it, or name its path in CHROMIUM, to run the browser tests.',
    )
  }
  return installed
}

/** Debian's packages of the other browsers, and of the screen and the sound that these need. */
const OTHER_BROWSERS = {
  'firefox-esr': 'firefox-esr',
  WebKitWebDriver: 'webkit2gtk-driver',
  Xvfb: 'xvfb',
  pulseaudio: 'pulseaudio',
}

/** What is still missing afterwards fails its tests. */
export async function ensureOtherBrowsers() {
  const missing = Object.keys(OTHER_BROWSERS).filter(program => !findProgram(program))
  if (missing.length === 0) return
  const packages = missing.map(program => OTHER_BROWSERS[program])
  await installFromDebian('Installing Firefox and WebKit', packages)
  const lacking = missing.filter(program => !findProgram(program))
  if (lacking.length > 0) console.log(`  Not here: ${lacking.join(', ')}.`)
}
