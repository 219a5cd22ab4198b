import { type Decoder, SAMPLE_RATE, type SoundFile } from './sound'
import { SpeechError } from './types'

/** Returns a file for `readSound`, with the browser's own decoder. */
export function openSound(file: Blob): [SoundFile, Decoder] {
  const read = async (offset: number, length: number) =>
    new Uint8Array(await file.slice(offset, offset + length).arrayBuffer())
  const decoder: Decoder = {
    decode: encoded => decode(encoded.buffer),
    async *decodeFile() {
      yield { samples: await decode(await file.arrayBuffer()), readShare: 1 }
    },
  }
  return [{ size: file.size, read }, decoder]
}

async function decode(encoded: ArrayBuffer): Promise<Float32Array> {
  // A context resamples everything that it decodes to its own rate.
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
