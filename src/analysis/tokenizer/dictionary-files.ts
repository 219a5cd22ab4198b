import { assets } from '@/platform/assets'
import { inTime } from '@/platform/in-time'

const TIME_LIMIT_MS = 30_000

/**
 * The tokenizer's dictionary as it comes with the app. In a browser a read that comes too late still
 * fills its cache, which helps the next try.
 */
export const readBundledDictionaryFile = (): Promise<Uint8Array<ArrayBuffer>> =>
  inTime(
    assets.readBytes(require('../../../assets/dict/ipadic.dat')),
    TIME_LIMIT_MS,
    Object.assign(new Error('读分词词典文件超时'), { name: 'TimeoutError' }),
  )
