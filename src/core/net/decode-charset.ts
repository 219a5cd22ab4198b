import { TextDecoder } from '@exodus/bytes/encoding-browser.js'
import type { DecodeOther } from './get-text'

/** Reads feeds and pages in the encodings from before UTF-8. */
export const decodeCharset: DecodeOther = (charset, bytes) =>
  charset === null ? null : (wronglyDeclaredUtf8(bytes) ?? decode(charset, bytes))

function decode(charset: string, bytes: Uint8Array, fatal = false): string | null {
  try {
    return new TextDecoder(charset, { fatal }).decode(bytes)
  } catch {
    return null
  }
}

/**
 * Servers often declare an encoding that the text has long left behind. Bytes beyond ASCII that
 * happen to be valid UTF-8 are that. (Encodings without such bytes declare themselves rightly.)
 */
const wronglyDeclaredUtf8 = (bytes: Uint8Array) =>
  bytes.some(byte => byte >= 0x80) ? decode('utf-8', bytes, true) : null
