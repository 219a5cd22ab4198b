import { assets } from '@/platform/assets'

const TIME_LIMIT_MS = 30_000

/** The tokenizer's dictionary as it comes with the app. */
export async function readBundledDictionaryFile(): Promise<Uint8Array<ArrayBuffer>> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(
      () => reject(new Error(`读分词词典文件超时（${TIME_LIMIT_MS}ms）`)),
      TIME_LIMIT_MS,
    )
  })
  try {
    // In a browser a read that comes too late still fills its cache, which helps the next try.
    return await Promise.race([
      assets.readBytes(require('../../../assets/dict/ipadic.dat')),
      timeout,
    ])
  } finally {
    clearTimeout(timer)
  }
}
