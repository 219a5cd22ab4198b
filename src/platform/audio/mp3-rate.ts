import { frameAt, type Mp3Frame, scanFrames, tagBytes } from './mp3-frames'
import type { ReadBytes } from './read-bytes'

// An MP3 has no table of its frames. Where all have one bit rate a player can reckon where a place
// lies; in any other it misses by many seconds, until it has looked at the whole file.

export const PART_BYTES = 16 * 1024
/** Where a file is looked at besides its beginning. */
const LOOKED_AT = [0.2, 0.4, 0.6, 0.8]

/** Some encoders never pad their frames, which so become shorter than their bit rate says. */
const MAX_SHORTFALL = 0.0005

/** More than the tags that can follow the sound. */
const JOINED_BYTES = 16 * 1024

/**
 * Encoders begin a file with a frame of facts, whose name tells an uneven one. An even one says how
 * many bytes it has, and players reckon by that: where a host has put advertisements before or into
 * an episode, they miss by minutes.
 */
function hasUnevenHead(bytes: Uint8Array, at: number, size: number): boolean {
  const name = /Xing|VBRI|Info/.exec(String.fromCharCode(...bytes.subarray(at, at + 64)))
  if (name?.[0] !== 'Info') return name !== null
  const facts = new DataView(bytes.buffer, bytes.byteOffset + at + name.index + 4)
  const flags = facts.getUint32(0)
  const saidBytes = flags & 2 ? facts.getUint32(flags & 1 ? 8 : 4) : 0
  return saidBytes > 0 && size - at - saidBytes > JOINED_BYTES
}

/** Without the first frame, which may hold facts instead of sound. */
const framesIn = (bytes: Uint8Array): Mp3Frame[] =>
  scanFrames(bytes)
    .frames.slice(1)
    .map(({ at }) => frameAt(bytes, at)!)

function haveOneRate(frames: readonly Mp3Frame[]): boolean {
  const [first] = frames
  if (!first) return true
  const { samples, bitRate, sampleRate } = first
  const meanBytes = frames.reduce((sum, { length }) => sum + length, 0) / frames.length
  const saidBytes = (samples * bitRate * 125) / sampleRate
  return (
    frames.every(frame => frame.bitRate === bitRate) &&
    Math.abs(meanBytes / saidBytes - 1) <= MAX_SHORTFALL
  )
}

/** Whether players only guess where a place in this file lies. Reads little of it. */
export async function hasInexactSeeking(read: ReadBytes, size: number): Promise<boolean> {
  const begin = await read(0, PART_BYTES)
  const soundAt = tagBytes(begin)
  // A picture in the tag can fill all that was read.
  const isThere = soundAt < PART_BYTES / 2
  const head = isThere ? begin.subarray(soundAt) : await read(soundAt, PART_BYTES)
  const [first] = scanFrames(head).frames
  if (first && hasUnevenHead(head, first.at, size - soundAt)) return true
  const parts = await Promise.all(LOOKED_AT.map(part => read(Math.floor(size * part), PART_BYTES)))
  return !haveOneRate([head, ...parts].flatMap(framesIn))
}
