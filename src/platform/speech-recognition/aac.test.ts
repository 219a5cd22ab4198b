import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { mp4AudioSamples } from '@/platform/audio/mp4'
import { aacConfig, adtsHeader } from './aac'

it('creates the ADTS header for a frame of an MP4 file', async () => {
  const file = readFileSync('tests/browser/fixtures/audio/marks.m4a')
  const read = async (offset: number, length: number) => file.subarray(offset, offset + length)
  const table = await mp4AudioSamples(read, file.length)
  const config = aacConfig(table!.encoding!)
  // Written by `ffmpeg -c copy -f adts`.
  expect(Buffer.from(adtsHeader(config!, table!.sizes[0]!)).toString('hex')).toBe('fff150401efffc')
})
