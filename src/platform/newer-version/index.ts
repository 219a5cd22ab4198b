import type { NewerVersion } from './types'

// Android has the whole app installed, so a new version on the host doesn't affect it.
export const newerVersion: NewerVersion = {
  isAvailable: async () => false,
  onMissingPart: () => () => {},
}
