import { Image } from 'expo-image'
import { files } from '../files'
import type { AppWorker } from './types'

/** React Native's HTTP cache, which contains feeds among other things. */
const HTTP_CACHE = `${files.cacheDir}/http-cache`

export const appWorker: AppWorker = {
  cacheApp: async () => {},
  async clearMediaCaches() {
    await Image.clearDiskCache()
    await files.remove(HTTP_CACHE)
  },
}
