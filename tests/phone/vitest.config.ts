export default {
  test: { include: ['tests/phone/*.test.ts'], testTimeout: 60_000, hookTimeout: 60_000, retry: 2 },
}
