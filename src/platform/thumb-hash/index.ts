import { fromBase64 } from '@exodus/bytes/base64.js'
import { Image } from 'expo-image'
import type { ThumbHash } from './types'

export const thumbHash: ThumbHash = {
  of: async url => fromBase64(await Image.generateThumbhashAsync(url)),
}
