import { sha256Hex } from '@/core/files/sha256'
import { files } from '@/platform/files'

// Words that were spoken once. They are heard again without the network.

const FOLDER = `${files.cacheDir}/tts`
const MAX_FILES = 3000

const stored = () =>
  files.list(FOLDER).map(name => {
    const path = `${FOLDER}/${name}`
    const { size = 0, modifiedAt = 0 } = files.info(path) ?? {}
    return { path, size, modifiedAt }
  })

/** Where the audio of a word lies, or will lie. */
export const wordFile = (voice: string, word: string): string =>
  `${FOLDER}/${sha256Hex(`w:${voice}:${word}`).slice(0, 40)}.mp3`

/** Keeps the audio, and gives up the oldest where there are too many. */
export async function keepWord(path: string, audio: Uint8Array): Promise<void> {
  await files.write(path, audio)
  const others = stored().filter(file => file.path !== path)
  const oldest = others.sort((a, b) => a.modifiedAt - b.modifiedAt)
  for (const file of oldest.slice(0, Math.max(0, others.length + 1 - MAX_FILES)))
    await files.remove(file.path)
}

export function speechCacheUsage(): { count: number; bytes: number } {
  const all = stored()
  return { count: all.length, bytes: all.reduce((sum, { size }) => sum + size, 0) }
}

export const clearSpeechCache = (): Promise<void> => files.remove(FOLDER)
