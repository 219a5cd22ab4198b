import { Image } from 'expo-image'
import { files } from '../files'
import type { AppWorker } from './types'

/** Where React Native keeps what servers answered, feeds for instance. */
const ANSWERS = `${files.cacheDir}/http-cache`

export const appWorker: AppWorker = {
  keepApp: async () => {},
  async dropCovers() {
    await Image.clearDiskCache()
    await files.remove(ANSWERS)
  },
}
