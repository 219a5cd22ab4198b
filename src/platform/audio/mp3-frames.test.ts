import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { findMp3Frames } from './mp3-frames'
import { mp4HeaderFor } from './mp3-in-mp4'

/** A silent frame of 104 bytes: 32 kbit/s and 44,100 Hz, or another rate. */
function frame(rateBits = 0) {
  const bytes = new Uint8Array(rateBits === 0 ? 104 : 96)
  bytes.set([0xff, 0xfb, 0x10 | (rateBits << 2), 0xc0])
  return bytes
}
const tag = Uint8Array.from([...'ID3'].map(char => char.charCodeAt(0)).concat(4, 0, 0, 0, 0, 1, 2))
const tagContent = new Uint8Array(130).fill(0xff)
const junk = Uint8Array.from([0, 0, 0xff, 0xfb, 0x10, 0xc0])

it.each<[string, Uint8Array[], number[] | undefined]>([
  ['plain frames', [frame(), frame()], [0, 104]],
  ['a tag in front', [tag, tagContent, frame(), frame()], [140, 244]],
  [
    'a tag where two files were joined',
    [frame(), frame(), tag, tagContent, frame()],
    [0, 104, 348],
  ],
  [
    'something like a header between',
    [frame(), frame(), junk, frame(), frame()],
    [0, 104, 214, 318],
  ],
  ['a last frame cut short', [frame(), frame(), frame().subarray(0, 50)], [0, 104]],
  ['parts of different formats', [frame(), frame(), frame(1), frame(1)], undefined],
  ['no MP3', [new Uint8Array(100_000)], undefined],
])('finds the frames of a file with %s', (_case, parts, offsets) => {
  expect(findMp3Frames(Buffer.concat(parts))?.offsets).toEqual(offsets)
})

it('leaves out the frames before the sound', () => {
  const frames = findMp3Frames(readFileSync('tests/browser/fixtures/audio/marks.mp3'))
  const { sampleRate, samplesPerFrame, sizes } = frames!
  expect((sizes.length * samplesPerFrame) / sampleRate).toBeCloseTo(12, 1)
})

it('lists the frames of many hours', () => {
  const count = 1_000_000
  const list = Array.from({ length: count }, (_, index) => index * 104)
  const one = findMp3Frames(Buffer.concat([frame(), frame()]))!
  const header = mp4HeaderFor({ ...one, offsets: list, sizes: list.map(() => 104) }, count * 104)
  const size = new DataView(header.buffer).getUint32(header.length - 8)
  expect(size).toBe(count * 104 + 8)
  expect(header.length).toBeGreaterThan(count * 8)
})
