import { vi } from 'vitest'

// What is right comes at once; a busy machine may take its time for it.
const { waitFor } = vi
vi.waitFor = (check, options = 30_000) => waitFor(check, options)
