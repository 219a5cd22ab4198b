import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: {
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
    // Unit tests run the browser's side of the code, with Node's own fetch, crypto and WebAssembly.
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  test: {
    include: ['{src,services,scripts,tests/world}/**/*.test.{ts,tsx}'],
    setupFiles: 'tests/patience.ts',
    // Threads take a quarter less time than processes, mostly because they start faster.
    pool: 'threads',
    // Some tests read whole dictionaries, which is slow on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
