import type { ItemKey } from '@/core/db/keys'
import { logReason } from '@/core/net/net-error'
import { useSettings } from '@/core/settings/settings'
import { isUneven, PART_BYTES } from '@/platform/audio/mp3-rate'
import type { ReadBytes } from '@/platform/audio/read-bytes'
import type { FetchCopy } from '@/platform/audio/types'
import { http } from '@/platform/http'
import { network } from '@/platform/network'
import { audioFileName } from './offline-audio'
import { fetchPlayCache } from './play-cache'

/** The first seek waits for the answer. */
const PART_MS = 4000

/** Looks at a few parts of the stream. */
export async function isUnevenStream(url: string, signal: AbortSignal): Promise<boolean> {
  async function readPart(from: number, length: number) {
    const range = `bytes=${from}-${from + length - 1}`
    const reply = await http.fetch(url, { headers: { range }, signal, timeoutMs: PART_MS })
    if (reply.status === 206) return reply
    reply.body?.cancel().catch(() => {})
    throw new Error(`no part of the file: status ${reply.status}`)
  }
  const head = await readPart(0, PART_BYTES)
  const size = Number(/\/(\d+)$/.exec(head.headers.get('content-range') ?? '')?.[1])
  if (!size) return false
  const read: ReadBytes = async (from, length) =>
    (from === 0 ? head : await readPart(from, length)).bytes()
  return isUneven(read, size)
}

/** The copy from which an uneven stream is to go on. */
export const copyIfUneven =
  (itemKey: ItemKey, url: string, type?: string | null): FetchCopy =>
  async (signal, needed) => {
    if (audioFileName(url, type) !== 'audio.mp3') return null
    try {
      if (!(await isUnevenStream(url, signal))) return null
      // Whoever wants to save data pays for the rest of an episode only when it must be.
      if (useSettings.getState().s.wifiOnly && (await network.onWifi()) === false) await needed
      return await fetchPlayCache(itemKey, url, type, signal)
    } catch (error) {
      if (!signal.aborted) console.warn('[Tavolin] 没看出音频的码率：', logReason(error))
      return null
    }
  }
