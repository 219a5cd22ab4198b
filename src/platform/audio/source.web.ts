import { files } from '@/platform/files'
import { http } from '@/platform/http'
import { findMp3Frames } from './mp3-frames'
import { mp4HeaderFor } from './mp3-in-mp4'
import type { OpenSource } from './player'

/** Larger files are not read into memory to look for their frames. */
const MOST_BYTES = 300 * 1024 * 1024

/**
 * Browsers seek in an MP3 by guessing from its size: half a second off in ten minutes of an
 * uneven bit rate, far more without an index. Lines and sound would part after a jump.
 */
async function withExactTimes(file: Blob): Promise<Blob | null> {
  const isPlayable = new Audio().canPlayType('audio/mp4; codecs="mp4a.6B"') !== ''
  if (!isPlayable || file.size > MOST_BYTES) return null
  const frames = findMp3Frames(new Uint8Array(await file.arrayBuffer()))
  return frames && new Blob([mp4HeaderFor(frames, file.size), file], { type: 'audio/mp4' })
}

export async function openSource(uri: string): Promise<OpenSource> {
  if (!uri.startsWith('file:')) return { url: http.mediaUrl(uri), release() {} }
  const source = await files.openUrl(uri)
  const exact = await withExactTimes(await (await fetch(source.url)).blob())
  if (!exact) return source
  source.release()
  const url = URL.createObjectURL(exact)
  return { url, release: () => URL.revokeObjectURL(url) }
}
