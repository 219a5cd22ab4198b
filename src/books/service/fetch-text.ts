import { decodeCharset } from '@/core/net/decode-charset'
import { getText } from '@/core/net/get-text'

const ACCEPT = 'application/json, text/plain, text/html, */*'

/** What a library answers. The pages of Japanese ones are in encodings from before UTF-8. */
export const fetchText = async (url: string): Promise<string> =>
  (await getText(url, { accept: ACCEPT, decodeOther: decodeCharset })).text
