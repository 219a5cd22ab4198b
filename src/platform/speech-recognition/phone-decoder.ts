import { files } from '@/platform/files'
import type { Decoder, SoundFile, SoundPiece } from './sound'
import { SpeechError } from './types'
import { samplesIn, wavStart } from './wav'

const PIECE_BYTES = 2 * 1024 * 1024
const HEAD_BYTES = 4096

let count = 0

/** Runs `work` with a temporary file, because sherpa-onnx reads and writes only files. */
export async function withTempFile<T>(work: (path: string) => Promise<T>): Promise<T> {
  const path = newFile()
  try {
    return await work(path)
  } finally {
    await files.remove(path)
  }
}

const newFile = () => `${files.cacheDir}/speech/${count++}.wav`

/** Converts a file URI to the plain path that sherpa-onnx expects. */
export const plainPath = (uri: string) => decodeURIComponent(uri.replace(/^file:\/\//, ''))

/** Returns a file for `readSound`, with sherpa-onnx's decoder. */
export function openSound(file: string): [SoundFile, Decoder] {
  const size = files.info(file)?.size ?? 0
  const read = (offset: number, length: number) => files.readBytes(file, offset, length)
  const decoder: Decoder = {
    decode: encoded =>
      withTempFile(async piece => {
        await files.write(piece, encoded)
        return withTempFile(async wav => {
          await convert(piece, wav)
          const bytes = await files.readBytes(wav)
          return samplesIn(bytes.subarray(wavStart(bytes)))
        })
      }),
    decodeFile: () => decodeFile(file),
  }
  return [{ size, read }, decoder]
}

async function* decodeFile(file: string): AsyncGenerator<SoundPiece> {
  const wav = newFile()
  try {
    await convert(file, wav)
    const size = files.info(wav)?.size ?? 0
    let at = wavStart(await files.readBytes(wav, 0, HEAD_BYTES))
    while (at < size) {
      const bytes = await files.readBytes(wav, at, PIECE_BYTES)
      at += bytes.length
      yield { samples: samplesIn(bytes), readShare: at / size }
    }
  } finally {
    await files.remove(wav)
  }
}

async function convert(from: string, to: string) {
  const { convertAudioToWav16k } = await import('react-native-sherpa-onnx/audio')
  await files.makeFolder(`${files.cacheDir}/speech`)
  await convertAudioToWav16k(plainPath(from), plainPath(to)).catch(error => {
    throw new SpeechError('bad-audio', String(error))
  })
}
