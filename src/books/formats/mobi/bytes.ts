import { BookFileFailure } from '../book-file-failure'

/** A record of a Palm database. Reading past its end throws a `BookFileFailure`. */
export type BookRecord = {
  bytes: Uint8Array
  u16(at: number): number
  u32(at: number): number
  /** Reads bytes as Latin-1 characters, to compare with the format's magic strings. */
  latin1(at: number, length?: number): string
}

export function bookRecord(bytes: Uint8Array): BookRecord {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const within = (at: number, length: number) => {
    if (at + length > bytes.length) throw new BookFileFailure('broken')
    return at
  }
  return {
    bytes,
    u16: at => view.getUint16(within(at, 2)),
    u32: at => view.getUint32(within(at, 4)),
    latin1: (at, length = 4) => String.fromCharCode(...bytes.subarray(at, at + length)),
  }
}
