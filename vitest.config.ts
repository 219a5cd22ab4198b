import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: {
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
    // Unit tests run what the browser runs, on Node's own fetch, crypto and WebAssembly.
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  test: {
    include: ['{src,services,scripts,tests/world}/**/*.test.{ts,tsx}'],
    setupFiles: 'tests/patience.ts',
    // They take a quarter less than processes, most of it for starting.
    pool: 'threads',
    // Some read whole dictionaries, which takes a busy machine its time.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
