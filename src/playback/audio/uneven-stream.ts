import type { ItemKey } from '@/core/db/keys'
import { useSettings } from '@/core/settings/settings'
import { audioFileName } from '@/downloads/offline-audio'
import { isUneven, PART_BYTES } from '@/platform/audio/mp3-rate'
import { countSound } from '@/platform/audio/mp3-sound'
import type { ReadBytes } from '@/platform/audio/read-bytes'
import type { CopyPart, FetchCopy } from '@/platform/audio/types'
import { files } from '@/platform/files'
import { http } from '@/platform/http'
import { network } from '@/platform/network'
import { queue } from '@/platform/queue'
import { fetchPlayCache, type Stream } from './play-cache'

/** The first seek waits for the answer, and without one the player would guess. */
const PART_MS = 10_000

/** Looks at a few parts of the stream. Its size in bytes if it is uneven, else null. */
export async function unevenBytes(url: string, signal: AbortSignal): Promise<number | null> {
  async function readPart(from: number, length: number) {
    const range = `bytes=${from}-${from + length - 1}`
    const reply = await http.fetch(url, { headers: { range }, signal, timeoutMs: PART_MS })
    if (reply.status !== 206) reply.body?.cancel().catch(() => {})
    return reply
  }
  const head = await readPart(0, PART_BYTES)
  const size = Number(/\/(\d+)$/.exec(head.headers.get('content-range') ?? '')?.[1])
  if (head.status !== 206 || !size) return null
  const read: ReadBytes = async (from, length) =>
    (from === 0 ? head : await readPart(from, length)).bytes()
  return (await isUneven(read, size)) ? size : null
}

/** Tells how much sound there is of the copy, unless that is of another recording. */
function measured(
  streamBytes: number,
  tell: (part: CopyPart) => void,
  tellOther: () => void,
): Stream {
  const inTurn = queue()
  let count: ((bytes: number) => Promise<number>) | null = null
  let first: { bytes: number; at: number } | null = null
  const grown: Stream['grown'] = (uri, bytes, total) => {
    if (total !== streamBytes) return tellOther()
    if (bytes === total) return
    first ??= { bytes, at: Date.now() }
    const bytesPerMs = (bytes - first.bytes) / (Date.now() - first.at) || 0
    const restMs = (total - bytes) / bytesPerMs
    inTurn(async () => {
      count ??= countSound((offset, length) => files.readBytes(uri, offset, length))
      tell({ uri, lengthMs: await count(bytes), restMs })
    }).catch(() => {
      // The file has just become whole, and has another name.
    })
  }
  return { bytes: streamBytes, grown }
}

/** The copy from which an uneven stream is to go on. */
export const copyIfUneven =
  (itemKey: ItemKey, url: string, type?: string | null): FetchCopy =>
  async (signal, needed, grown) => {
    if (audioFileName(url, type) !== 'audio.mp3') return null
    const size = await unevenBytes(url, signal)
    if (size === null) return null
    // Whoever wants to save data pays for the rest of an episode only when it must be.
    if (useSettings.getState().s.wifiOnly && (await network.onWifi()) === false) await needed
    return new Promise((resolve, reject) => {
      // In another recording the lines lie elsewhere.
      const copy = measured(size, grown, () => resolve(null))
      fetchPlayCache(itemKey, url, type, signal, copy).then(file =>
        file ? resolve(file) : reject(new Error('no copy')),
      )
    })
  }
