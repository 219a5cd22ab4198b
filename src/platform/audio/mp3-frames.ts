// Finds the frames of an MP3 file; nothing in the file itself says exactly where they lie.

export type Mp3Frames = {
  sampleRate: number
  channels: number
  samplesPerFrame: number
  /** Place and size of each frame in bytes. */
  offsets: number[]
  sizes: number[]
}

type Header = { sampleRate: number; channels: number; samples: number; size: number }

const MPEG1_KBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320]
const MPEG2_KBITS = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]
const MPEG1_RATES = [44_100, 48_000, 32_000]

/** Data before the first frame, other than tags, that still lets a file count as MP3. */
const MOST_JUNK_BYTES = 65_536

function readHeader(bytes: Uint8Array, at: number): Header | null {
  if (bytes[at] !== 0xff || at + 4 > bytes.length) return null
  const kind = bytes[at + 1]!
  const format = bytes[at + 2]!
  // Eleven set bits, then the version, then layer III.
  if ((kind & 0xe6) !== 0xe2) return null
  const version = (kind >> 3) & 3
  const isMpeg1 = version === 3
  const kbits = (isMpeg1 ? MPEG1_KBITS : MPEG2_KBITS)[format >> 4]
  const mpeg1Rate = MPEG1_RATES[(format >> 2) & 3]
  if (version === 1 || !kbits || !mpeg1Rate) return null
  const sampleRate = mpeg1Rate / (isMpeg1 ? 1 : version === 2 ? 2 : 4)
  const samples = isMpeg1 ? 1152 : 576
  const padding = (format >> 1) & 1
  return {
    sampleRate,
    channels: bytes[at + 3]! >> 6 === 3 ? 1 : 2,
    samples,
    size: Math.floor((samples * kbits * 125) / sampleRate) + padding,
  }
}

const textAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

/** Bytes of the ID3 tag here, 0 without one. Joined files have some in the middle, too. */
function tagLength(bytes: Uint8Array, at: number): number {
  if (bytes[at] !== 0x49 || textAt(bytes, at, 3) !== 'ID3') return 0
  return bytes.subarray(at + 6, at + 10).reduce((length, seven) => length * 128 + seven, 0) + 10
}

/**
 * Encoders begin with a frame that holds no sound but facts about the file. Answers how many
 * samples after it are only the encoder's and the decoder's start, or null for a frame with
 * sound.
 */
function readInfoFrame(bytes: Uint8Array, at: number, { samples, channels }: Header) {
  if (textAt(bytes, at + 36, 4) === 'VBRI') return 0
  const isMpeg1 = samples === 1152
  const sideInfoBytes = channels === 1 ? (isMpeg1 ? 17 : 9) : isMpeg1 ? 32 : 17
  const tag = at + 4 + sideInfoBytes
  if (!/^(Xing|Info)$/.test(textAt(bytes, tag, 4))) return null
  const has = (flag: number) => (bytes[tag + 7]! & flag ? 1 : 0)
  const encoder = tag + 8 + has(1) * 4 + has(2) * 4 + has(4) * 100 + has(8) * 4
  if (!/^(LAME|Lavf|Lavc)$/.test(textAt(bytes, encoder, 4))) return 0
  const encoderDelay = (bytes[encoder + 21]! << 4) | (bytes[encoder + 22]! >> 4)
  const decoderDelay = 529
  return encoderDelay + decoderDelay
}

/** Null when this is no MP3, or one joined from parts of different formats. */
export function findMp3Frames(bytes: Uint8Array): Mp3Frames | null {
  let found: Mp3Frames | null = null
  let leadFrames = 0
  let isInStep = false
  let at = 0
  while (at < bytes.length) {
    const tagBytes = tagLength(bytes, at)
    if (tagBytes > 0) {
      at += tagBytes
      continue
    }
    const header = readHeader(bytes, at)
    // Other data may look like a header, but hardly like two at the right distance.
    if (!header || (!isInStep && !readHeader(bytes, at + header.size))) {
      if (!found && at > MOST_JUNK_BYTES) return null
      isInStep = false
      at++
      continue
    }
    isInStep = true
    const { sampleRate, channels, samples, size } = header
    if (!found) {
      found = { sampleRate, channels, samplesPerFrame: samples, offsets: [], sizes: [] }
      const leadSamples = readInfoFrame(bytes, at, header)
      if (leadSamples !== null) {
        leadFrames = Math.round(leadSamples / samples)
        at += size
        continue
      }
    }
    if (sampleRate !== found.sampleRate || channels !== found.channels) return null
    if (at + size > bytes.length) break
    if (leadFrames > 0) leadFrames--
    else {
      found.offsets.push(at)
      found.sizes.push(size)
    }
    at += size
  }
  return found
}
