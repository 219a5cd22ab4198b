import { decodeCharset } from '@/core/net/decode-charset'
import { getText } from '@/core/net/get-text'

const ACCEPT = 'application/json, text/plain, text/html, */*'

/** Fetches a library's page. Japanese ones are in encodings older than UTF-8. */
export const fetchText = async (url: string): Promise<string> =>
  (await getText(url, { accept: ACCEPT, decodeOther: decodeCharset })).text
