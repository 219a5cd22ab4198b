import { mp3Start, scanFrames } from '@/platform/audio/mp3-frames'
import { mp4AudioSamples, type SoundTable } from '@/platform/audio/mp4'
import { aacConfig, adtsHeader } from './aac'
import { SpeechError } from './types'

// Sound as speech models take it. Two hours of an episode would fill a phone's memory once they
// are unpacked, so the usual formats are decoded in pieces.

export const SAMPLE_RATE = 16_000

export type SoundPiece = {
  samples: Float32Array
  /** How much of the file has been read, from 0 to 1. */
  readShare: number
}

const PIECE_MS = 30_000
/** Enough for 30 s in the highest bit rate of an MP3. */
const PIECE_BYTES = 1_300_000
/** A decoder needs a few frames before the first one that it gives back whole. */
const LEAD_MS = 200

const readPart = async (file: Blob, offset: number, length: number) =>
  new Uint8Array(await file.slice(offset, offset + length).arrayBuffer())

/** All sound of a file, piece after piece. Throws "bad-audio" for one that can't be decoded. */
export async function* readSound(file: Blob): AsyncGenerator<SoundPiece> {
  const read = (offset: number, length: number) => readPart(file, offset, length)
  const table = await mp4AudioSamples(read, file.size)
  const config = table?.encoding && aacConfig(table.encoding)
  const start = table ? null : await mp3Start(read, file.size)
  if (table && config) yield* readMp4(file, table, config)
  else if (start !== null) yield* readMp3(file, start)
  else yield { samples: await decode(await file.arrayBuffer()), readShare: 1 }
}

async function* readMp3(file: Blob, start: number): AsyncGenerator<SoundPiece> {
  let at = start
  let leadFrames = 0
  while (at < file.size) {
    const bytes = await readPart(file, at, PIECE_BYTES)
    const { frames, end, endMs } = scanFrames(bytes, PIECE_MS)
    const next = frames[leadFrames]
    if (!next) {
      // The end, or a large picture between joined files.
      at += bytes.length
      leadFrames = 0
      continue
    }
    const samples = await decodeEnd(bytes.slice(0, end).buffer, endMs - next.ms)
    yield { samples, readShare: Math.min(1, (at + end) / file.size) }
    const lead = frames.findIndex(({ ms }) => ms >= endMs - LEAD_MS)
    leadFrames = frames.length - lead
    at += frames[lead]!.at
  }
}

async function* readMp4(
  file: Blob,
  { frameMs, offsets, sizes }: SoundTable,
  config: Uint8Array,
): AsyncGenerator<SoundPiece> {
  const pieceFrames = Math.ceil(PIECE_MS / frameMs)
  const leadFrames = Math.ceil(LEAD_MS / frameMs)
  for (let from = 0; from < offsets.length; from += pieceFrames) {
    const end = Math.min(offsets.length, from + pieceFrames)
    const first = Math.max(0, from - leadFrames)
    const begin = offsets[first]!
    const bytes = await readPart(file, begin, offsets[end - 1]! + sizes[end - 1]! - begin)
    const frames: BlobPart[] = []
    for (let frame = first; frame < end; frame++) {
      const at = offsets[frame]! - begin
      frames.push(adtsHeader(config, sizes[frame]!), bytes.subarray(at, at + sizes[frame]!))
    }
    const encoded = await new Blob(frames).arrayBuffer()
    yield {
      samples: await decodeEnd(encoded, (end - from) * frameMs),
      readShare: end / offsets.length,
    }
  }
}

/** The last so many ms of some sound, or all of it where the decoder has left out its padding. */
async function decodeEnd(encoded: ArrayBuffer, lengthMs: number) {
  const sound = await decode(encoded)
  return sound.subarray(Math.max(0, sound.length - Math.round(lengthMs * (SAMPLE_RATE / 1000))))
}

async function decode(encoded: ArrayBuffer): Promise<Float32Array> {
  // A context brings all that it decodes to its own rate.
  const context = new OfflineAudioContext(1, 1, SAMPLE_RATE)
  const sound = await context.decodeAudioData(encoded).catch(error => {
    throw new SpeechError('bad-audio', String(error))
  })
  const mono = sound.getChannelData(0)
  for (let channel = 1; channel < sound.numberOfChannels; channel++) {
    const other = sound.getChannelData(channel)
    for (let i = 0; i < mono.length; i++) mono[i]! += other[i]!
  }
  if (sound.numberOfChannels > 1) {
    for (let i = 0; i < mono.length; i++) mono[i]! /= sound.numberOfChannels
  }
  return mono
}
