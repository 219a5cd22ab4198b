import type { NewerVersion } from './types'

// A phone has all of the app, whatever version its host has.
export const newerVersion: NewerVersion = {
  isThere: async () => false,
  onMissingPart: () => () => {},
}
