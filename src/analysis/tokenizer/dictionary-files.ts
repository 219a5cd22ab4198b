import { assets } from '@/platform/assets'
import { withTimeout } from '@/platform/with-timeout'

const TIME_LIMIT_MS = 30_000

/**
 * Reads the tokenizer's dictionary, which is part of the app. In a browser, a read that ends after
 * the timeout still fills the cache, which helps the next try.
 */
export const readBundledDictionaryFile = (): Promise<Uint8Array<ArrayBuffer>> =>
  withTimeout(
    assets.readBytes(require('../../../assets/dict/ipadic.dat')),
    TIME_LIMIT_MS,
    Object.assign(new Error('读分词词典文件超时'), { name: 'TimeoutError' }),
  )
