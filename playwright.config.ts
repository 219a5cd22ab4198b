import { defineConfig } from '@playwright/test'
import { findChromium, findWindowless } from './scripts/steps/install.mjs'

const port = Number(process.env.TEST_PORT ?? 4180)

/** They look at the pixels of letters, or at notices, which only a browser with windows shows. */
const WITH_WINDOWS = /(feeds|fonts|notifications|ta-text)\.spec\.ts/

const launchOptions = (executablePath: string | null) => ({
  executablePath: executablePath ?? undefined,
  args: [
    '--autoplay-policy=no-user-gesture-required',
    // Where there is no graphics card, Chromium draws twice as fast without pretending to have one.
    '--disable-gpu',
    // No page is open long enough to win back the time for fast code. Functions are compiled only
    // once they are called.
    '--js-flags=--no-opt --no-maglev --liftoff-only --max-lazy',
    // One of the app's scripts is larger than what is otherwise kept compiled for the next page.
    `--enable-features=MemoryCacheStrongReference:${[
      'memory_cache_strong_ref_resource_size_threshold/50000000',
      'memory_cache_strong_ref_total_size_threshold/200000000',
    ].join('/')}`,
  ],
})

export default defineConfig({
  testDir: 'tests/browser',
  // Of what the app gets from its platform, tests load the browser's side.
  tsconfig: 'tests/browser/tsconfig.json',
  globalSetup: './tests/browser/visit.ts',
  outputDir: `test-results/${port}`,
  reporter: 'list',
  fullyParallel: true,
  // What is right passes at once; a busy machine may take its time for it.
  timeout: 120_000,
  expect: { timeout: 30_000 },
  // Many tests wait for real sound, and leave room for others.
  workers: '90%',
  // Some tests listen to real sound; a machine that stumbles for a moment is no fault of the app.
  retries: process.env.CI ? 2 : 0,
  use: {
    baseURL: `http://localhost:${port}`,
    storageState: `test-results/visitor-${port}.json`,
    viewport: { width: 393, height: 852 },
    deviceScaleFactor: 3,
    locale: 'zh-CN',
    // The worker that keeps the app would answer in place of a test's own routes.
    serviceWorkers: 'block',
  },
  projects: [
    {
      name: 'windows',
      testMatch: WITH_WINDOWS,
      use: { launchOptions: launchOptions(findChromium()) },
    },
    {
      name: 'windowless',
      testIgnore: WITH_WINDOWS,
      use: {
        launchOptions: launchOptions(findWindowless()),
        // Nobody could be asked for it.
        permissions: ['clipboard-write'],
      },
    },
  ],
  webServer: {
    command: 'npx tsx tests/browser/servers.ts',
    env: { PORT: String(port), TAVOLIN_WEB: process.env.TAVOLIN_WEB ?? 'dist/diag' },
    url: `http://localhost:${port}`,
    reuseExistingServer: false,
  },
})
