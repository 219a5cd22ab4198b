import { TextDecoder, TextEncoder } from '@exodus/bytes/encoding-browser.js'
import { decodeText } from '@/transcripts/subtitles/decode-text'
import { BookFileFailure } from '../formats/book-file-failure'

/** Enough to tell an encoding by. */
const HEAD_BYTES = 65_536

/** A text file in UTF-8. Throws a `BookFileFailure` where its encoding isn't one that books have. */
export function txtAsUtf8(bytes: Uint8Array): Uint8Array {
  const encoding = utf16Of(bytes) ?? (isUtf8(bytes) ? null : japaneseEncoding(bytes))
  if (encoding === null) return bytes
  // In UTF-16 a byte too many at the end is no character.
  const whole = encoding.startsWith('utf-16') ? bytes.subarray(0, bytes.length & ~1) : bytes
  return new TextEncoder().encode(new TextDecoder(encoding).decode(whole))
}

function utf16Of([first, second]: Uint8Array): string | null {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  if (first === 0xfe && second === 0xff) return 'utf-16be'
  return null
}

function isUtf8(bytes: Uint8Array): boolean {
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(bytes)
    return true
  } catch {
    return false
  }
}

function japaneseEncoding(bytes: Uint8Array): string {
  const { text, encoding } = decodeText(bytes.subarray(0, HEAD_BYTES))
  const isJapanese = encoding === 'shift_jis' || encoding === 'euc-jp'
  // Accented letters of western texts can pass for Japanese characters, but never for hiragana.
  if (!isJapanese || !/[ぁ-ゖ]/.test(text)) throw new BookFileFailure('encoding')
  return encoding
}
