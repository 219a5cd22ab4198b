// The web build for users, the one with the developer pages for tests, and the Android bundle.
import { fingerprint, isFresh, markFresh } from './fingerprint.mjs'
import { mustRun, runStep } from './run.mjs'

const SOURCES = [
  'src',
  'assets',
  'public',
  'app.json',
  'metro.config.cjs',
  'metro.transformer.cjs',
  'tsconfig.json',
  'package-lock.json',
]

const EXPO_ENV = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1' }

async function buildWeb(title, folder, env) {
  const settings = Object.entries({ ...process.env, ...env })
  const builtIn = settings.filter(([name]) => name.startsWith('EXPO_PUBLIC_')).sort()
  const print = fingerprint(SOURCES, JSON.stringify(builtIn))
  const stamp = `${folder}.made-from`
  if (isFresh(stamp, print)) return
  await mustRun(title, ['npx', 'expo', 'export', '-p', 'web', '--output-dir', folder], {
    env: { ...EXPO_ENV, ...env },
  })
  markFresh(stamp, print)
}

export const buildApp = () => buildWeb('Building the web app', 'dist/web', { EXPO_PUBLIC_DIAG: '' })

export const buildDiagnostics = () =>
  buildWeb('Building the web app with its developer pages', 'dist/diag', { EXPO_PUBLIC_DIAG: '1' })

export const exportAndroid = () =>
  runStep(
    'Exporting the Android bundle',
    ['npx', 'expo', 'export', '-p', 'android', '--output-dir', 'dist/android'],
    { env: { ...EXPO_ENV, EXPO_PUBLIC_DIAG: '' } },
  )
