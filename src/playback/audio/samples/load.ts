import { readFileSync } from 'node:fs'
import type { ReadBytes } from '@/platform/audio/read-bytes'

export const sample = (name: string): Uint8Array =>
  new Uint8Array(readFileSync(new URL(name, import.meta.url)))

export const readerOf =
  (bytes: Uint8Array): ReadBytes =>
  async (offset, length) =>
    bytes.subarray(offset, offset + length)

export const join = (...parts: Uint8Array[]): Uint8Array => new Uint8Array(Buffer.concat(parts))
