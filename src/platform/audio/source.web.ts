import { files } from '@/platform/files/index.web'
import { http } from '@/platform/http'
import type { ExactSound, OpenSource } from './deck'
import { mp4HeaderFor } from './mp3-in-mp4'
import { findMp3Sound } from './mp3-sound'

/** Larger files are not read into memory to look for their frames. */
const MOST_BYTES = 300 * 1024 * 1024

/** Null where the browser can't play MP3 from an MP4 file, or the file is none. */
async function findExact(file: Blob): Promise<{ file: Blob; durationMs: number } | null> {
  const isPlayable = new Audio().canPlayType('audio/mp4; codecs="mp4a.6B"') !== ''
  if (!isPlayable || file.size > MOST_BYTES) return null
  const sound = await findMp3Sound(new Uint8Array(await file.arrayBuffer()))
  if (!sound) return null
  const { sizes, samplesPerFrame, sampleRate } = sound
  return {
    file: new Blob([mp4HeaderFor(sound, file.size), file], { type: 'audio/mp4' }),
    durationMs: (sizes.length * samplesPerFrame * 1000) / sampleRate,
  }
}

export async function openSource(uri: string): Promise<OpenSource> {
  if (!uri.startsWith('file:')) return { url: http.mediaUrl(uri), release() {} }
  const file = await files.readBlob(uri)
  const urls = [URL.createObjectURL(file)]
  const find = async (): Promise<ExactSound | null> => {
    const exact = await findExact(file)
    if (!exact) return null
    const url = URL.createObjectURL(exact.file)
    urls.push(url)
    return { url, durationMs: exact.durationMs }
  }
  let finding: Promise<ExactSound | null> | null = null
  return {
    url: urls[0]!,
    exact() {
      finding ??= find().catch(error => {
        console.warn('[Tavolin] 音频的准确时间没找出来：', error)
        return null
      })
      return finding
    },
    release: () => urls.forEach(URL.revokeObjectURL),
  }
}
