import { TextDecoder } from '@exodus/bytes/encoding-browser.js'
import { joinBytes } from '@/platform/join-bytes'
import { BookFileFailure } from '../book-file-failure'
import type { BookText } from '../book-text'
import { htmlToBookText } from '../html'
import { type BookRecord, bookRecord } from './bytes'
import { huffCdic } from './huff-cdic'
import { palmDoc, TEXT_LIMIT } from './palm-doc'

// Parses e-books in Palm databases: MOBI, its successor KF8 (.azw3) and plain PalmDoc.

/** Windows language ids. */
const LANGUAGES: Readonly<Record<number, string>> = {
  1: 'ar',
  4: 'zh',
  7: 'de',
  9: 'en',
  10: 'es',
  12: 'fr',
  16: 'it',
  17: 'ja',
  18: 'ko',
  19: 'nl',
  22: 'pt',
  25: 'ru',
  29: 'sv',
  30: 'th',
  42: 'vi',
  57: 'hi',
}

type MobiHeader = {
  /** Length in bytes, counted from the start of this header. */
  length: number
  encoding: 'utf-8' | 'windows-1252'
  /** 8 means KF8. */
  version: number
  /** Bit mask of the kinds of trailing data that follow the text in a record. */
  trailers: number
}

export function parseMobi(bytes: Uint8Array): BookText {
  const file = bookRecord(bytes)
  const type = file.latin1(60, 8)
  const records = readRecords(file)
  if (type !== 'BOOKMOBI' && type !== 'TEXtREAd') throw new BookFileFailure('format')
  const head = records[0]!
  const header = type === 'BOOKMOBI' && head.latin1(16) === 'MOBI' ? readHeader(head) : null

  const decode = (part: Uint8Array) => new TextDecoder(header?.encoding ?? 'utf-8').decode(part)
  const markup = decode(unpackText(records, header))
  return {
    ...(header
      ? readInfo(head, header, decode)
      : { title: file.latin1(0, 32).split('\0', 1)[0]!.trim(), author: '', language: null }),
    text: /<(?:p|div|br|h\d|html|body)[\s/>]/i.test(markup)
      ? htmlToBookText(markup.replace(/<mbp:pagebreak[^<>]*>/gi, '<hr>'))
      : markup.replaceAll('\r', ''),
  }
}

function readRecords(file: BookRecord): BookRecord[] {
  const starts = Array.from({ length: file.u16(76) }, (_, i) => file.u32(78 + 8 * i))
  if (starts.length === 0) throw new BookFileFailure('broken')
  return starts.map((start, i) => {
    const end = starts[i + 1] ?? file.bytes.length
    if (start > end) throw new BookFileFailure('broken')
    return bookRecord(file.bytes.subarray(start, end))
  })
}

function readHeader(head: BookRecord): MobiHeader {
  if (head.u16(12) !== 0) throw new BookFileFailure('drm')
  const length = head.u32(20)
  const version = head.u32(36)
  return {
    length,
    encoding: head.u32(28) === 65001 ? 'utf-8' : 'windows-1252',
    version,
    trailers: length >= 228 && version >= 5 ? head.u16(242) : 0,
  }
}

function unpackText(records: readonly BookRecord[], header: MobiHeader | null): Uint8Array {
  const head = records[0]!
  const unpack = unpackerOf(records, header !== null)
  const parts: Uint8Array[] = []
  let length = 0
  for (const { bytes } of records.slice(1, 1 + head.u16(8))) {
    const part = unpack(withoutTrailers(bytes, header?.trailers ?? 0))
    parts.push(part)
    length += part.length
    if (length > TEXT_LIMIT) throw new BookFileFailure('broken')
  }
  const text = joinBytes(parts)
  if (header?.version !== 8 || header.length < 196) return text
  // The first section is the text; styles and pictures follow.
  const sections = records[head.u32(192)]
  return sections?.latin1(0) === 'FDST' && sections.u32(8) > 0
    ? text.subarray(sections.u32(12), sections.u32(16))
    : text
}

function unpackerOf(
  records: readonly BookRecord[],
  hasHeader: boolean,
): (record: Uint8Array) => Uint8Array {
  const head = records[0]!
  const compression = head.u16(0)
  if (compression === 1) return record => record
  if (compression === 2) return palmDoc
  if (compression !== 17480 || !hasHeader) throw new BookFileFailure('format')
  const first = head.u32(112)
  return huffCdic(records[first], records.slice(first + 1, first + head.u32(116)))
}

function withoutTrailers(record: Uint8Array, trailers: number): Uint8Array {
  let size = record.length
  for (let kind = 15; kind > 0; kind--) {
    if (trailers & (1 << kind)) size -= trailerLength(record.subarray(Math.max(size - 4, 0), size))
    if (size <= 0) return new Uint8Array()
  }
  // Bit 0: the rest of a multibyte character that was split between two records.
  if (trailers & 1) size -= (record[size - 1]! & 3) + 1
  return record.subarray(0, Math.max(size, 0))
}

/** Decodes a length from the last bytes: 7 bits in each, and the first byte has its top bit set. */
const trailerLength = (lastBytes: Uint8Array): number =>
  lastBytes.reduce((length, byte) => ((byte & 0x80 ? 0 : length) << 7) | (byte & 0x7f), 0)

type BookInfo = Omit<BookText, 'text'>

function readInfo(
  head: BookRecord,
  header: MobiHeader,
  decode: (bytes: Uint8Array) => string,
): BookInfo {
  const textAt = (start: number, end: number) => decode(head.bytes.subarray(start, end)).trim()
  const nameAt = head.u32(84)
  const nameEnd = nameAt + head.u32(88)
  const info: BookInfo = {
    title: nameEnd <= head.bytes.length ? textAt(nameAt, nameEnd) : '',
    author: '',
    language: LANGUAGES[head.u32(92) & 0x3ff] ?? null,
  }
  const more = 16 + header.length
  if ((head.u32(128) & 0x40) === 0 || head.latin1(more) !== 'EXTH') return info
  let at = more + 12
  for (let count = head.u32(more + 8); count > 0 && at + 8 <= head.bytes.length; count--) {
    const type = head.u32(at)
    const length = head.u32(at + 4)
    if (length < 8) break
    const text = textAt(at + 8, at + length)
    if (type === 100) info.author ||= text
    if (type === 503) info.title = text || info.title
    if (type === 524) info.language = text || info.language
    at += length
  }
  return info
}
