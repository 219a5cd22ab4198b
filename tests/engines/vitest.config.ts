import { fileURLToPath } from 'node:url'

export default {
  resolve: { alias: { '@': fileURLToPath(new URL('../../src', import.meta.url)) } },
  test: { include: ['tests/engines/*.test.ts'], testTimeout: 600_000, retry: 1 },
}
