import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'

export const sha256Bytes = (bytes: Uint8Array): Uint8Array => sha256(bytes)

/** SHA-256 of the text in UTF-8, as lower-case hex. */
export const sha256Hex = (text: string): string =>
  bytesToHex(sha256(new TextEncoder().encode(text)))
