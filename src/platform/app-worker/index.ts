import type { AppWorker } from './types'

export const appWorker: AppWorker = {
  keepApp: async () => {},
  dropCovers: async () => {},
}
