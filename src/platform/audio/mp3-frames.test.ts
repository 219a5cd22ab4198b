import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { audioStart, frameAt, mp3Start, scanFrames } from './mp3-frames'

it.each([
  ['MPEG-1 layer III, 128 kbit/s', 'ff fb 90 00', [417, 1152, 44_100]],
  ['MPEG-1 layer III, 128 kbit/s, padded', 'ff fb 92 00', [418, 1152, 44_100]],
  ['MPEG-1 layer II, 128 kbit/s', 'ff fd 84 00', [384, 1152, 48_000]],
  ['MPEG-1 layer I, 288 kbit/s, padded', 'ff ff 92 00', [316, 384, 44_100]],
  ['MPEG-2 layer III, 32 kbit/s', 'ff f3 40 c0', [104, 576, 22_050]],
  ['MPEG-2.5 layer III, 16 kbit/s', 'ff e3 28 c0', [144, 576, 8000]],
  ['an unstated bit rate ("free format")', 'ff fb 00 00', null],
  ['an invalid bit rate', 'ff fb f0 00', null],
  ['an invalid sampling rate', 'ff fb 9c 00', null],
  ['AAC', 'ff f1 50 80', null],
  ['a truncated header', 'ff fb 90', null],
])('reads the header of %s', (_, hex, expected) => {
  const frame = frameAt(new Uint8Array(Buffer.from(hex.replaceAll(' ', ''), 'hex')), 0)
  expect(frame && [frame.length, frame.samples, frame.sampleRate]).toEqual(expected)
})

const join = (...parts: Uint8Array[]) => new Uint8Array(Buffer.concat(parts))
const startOf = (file: Uint8Array) =>
  mp3Start(async (offset, length) => file.subarray(offset, offset + length), file.length)

const episode = new Uint8Array(readFileSync('src/playback/audio/samples/episode.mp3'))
const audio = episode.subarray((await startOf(episode)) ?? 0)
const picture = audio.subarray(0, 3000)
const tag = (flags = 0) =>
  new Uint8Array([0x49, 0x44, 0x33, 4, 0, flags, 0, 0, 3000 >> 7, 3000 & 0x7f])

it('finds the audio after a tag with a picture that looks like audio', async () => {
  const plain = join(tag(), picture, audio)
  const withFooter = join(tag(0x10), picture, new Uint8Array(10), audio)
  expect(await startOf(plain)).toBe(3010)
  expect(await startOf(withFooter)).toBe(3020)
  expect(await startOf(plain.subarray(0, 3010))).toBeNull()
  expect(audioStart(readFileSync('src/playback/audio/samples/episode.m4a'))).toBeNull()
})

it('lists complete frames and returns where to continue', () => {
  const { frames, end, endMs } = scanFrames(audio.subarray(0, 1000))
  expect(frames.at(-1)).toEqual({ at: expect.any(Number), ms: expect.closeTo(endMs - 26.12, 2) })
  const next = frameAt(audio, end)!
  expect(end).toBeLessThanOrEqual(1000)
  expect(end + next.length).toBeGreaterThan(1000)

  const whole = scanFrames(audio)
  expect(whole.end).toBe(audio.length)
  expect(whole.endMs).toBeCloseTo(769 * 26.122, 0)
  expect(scanFrames(audio, 1000).endMs).toBeGreaterThanOrEqual(1000)
  expect(scanFrames(audio, 1000).endMs).toBeLessThan(1027)
  expect(scanFrames(new Uint8Array(5000))).toEqual({ frames: [], end: 0, endMs: 0 })
})

it.each([
  ['a tag with a picture', join(tag(), picture)],
  ['bytes that look like a header', new Uint8Array([0, 0, 0xff, 0xfb, 0x10, 0xc0])],
])('skips %s between two joined files', (_, between) => {
  const joined = scanFrames(join(audio, between, audio)).frames
  const { frames } = scanFrames(audio)
  expect(joined).toHaveLength(2 * frames.length)
  expect(joined[frames.length]!.at).toBe(audio.length + between.length)
})
