import { frameAt, type Mp3Frame, mp3Start, scanFrames } from './mp3-frames'

/** The frames of an MP3 file that are heard. */
export type Mp3Sound = {
  sampleRate: number
  channels: number
  samplesPerFrame: number
  /** Place and size of each frame in bytes. */
  offsets: number[]
  sizes: number[]
}

const textAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

/**
 * How many frames at the beginning are not heard. Encoders begin with one that holds facts about
 * the file, and some tell there how many samples after it are only their own and the decoder's
 * start.
 */
function silentFrames(bytes: Uint8Array, { samples, channels }: Mp3Frame): number {
  if (textAt(bytes, 36, 4) === 'VBRI') return 1
  const isMpeg1 = samples === 1152
  const sideInfoBytes = channels === 1 ? (isMpeg1 ? 17 : 9) : isMpeg1 ? 32 : 17
  const tag = 4 + sideInfoBytes
  if (!/^(Xing|Info)$/.test(textAt(bytes, tag, 4))) return 0
  const has = (flag: number) => (bytes[tag + 7]! & flag ? 1 : 0)
  const encoder = tag + 8 + has(1) * 4 + has(2) * 4 + has(4) * 100 + has(8) * 4
  if (!/^(LAME|Lavf|Lavc)$/.test(textAt(bytes, encoder, 4))) return 1
  const encoderDelay = (bytes[encoder + 21]! << 4) | (bytes[encoder + 22]! >> 4)
  const decoderDelay = 529
  return 1 + Math.round((encoderDelay + decoderDelay) / samples)
}

/** Null when this is no MP3, or one joined from parts of different formats. */
export async function findMp3Sound(file: Uint8Array): Promise<Mp3Sound | null> {
  const read = async (offset: number, length: number) => file.subarray(offset, offset + length)
  const start = await mp3Start(read, file.length)
  if (start === null) return null
  const bytes = file.subarray(start)
  const { frames } = scanFrames(bytes)
  const first = frameAt(bytes, 0)!
  const { sampleRate, channels, samples } = first
  const isOneFormat = frames.every(({ at }) => {
    const frame = frameAt(bytes, at)!
    return frame.layer === 3 && frame.sampleRate === sampleRate && frame.channels === channels
  })
  if (!isOneFormat) return null
  const heard = frames.slice(silentFrames(bytes, first))
  return {
    sampleRate,
    channels,
    samplesPerFrame: samples,
    offsets: heard.map(({ at }) => start + at),
    sizes: heard.map(({ at }) => frameAt(bytes, at)!.length),
  }
}
