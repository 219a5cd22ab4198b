import { USER_AGENT } from '@/core/net/user-agent'
import { files } from '@/platform/files'
import { http } from '@/platform/http'
import { DownloadError, type DownloadFailure, downloadError, refusedBy } from './download-error'

// A long episode seldom arrives in one go. It is fetched in segments, which are added to what is
// there, so that a broken download goes on where it stopped.

const MB = 1024 * 1024
const SEGMENT_BYTES = 8 * MB
const MAX_AUDIO_BYTES = 1024 * MB
/** Stays free on the device. */
const FREE_MARGIN_BYTES = 100 * MB
/** A transfer that brings nothing for so long is given up. */
const STALL_MS = 60_000
const PROBE_MS = 20_000

type Received = (bytes: number, total: number | null) => void

export type AudioRequest = {
  url: string
  /** The item's folder, where the unfinished file waits. */
  folder: string
  /** The finished file's name in it. */
  name: string
  /** Of an earlier try; another size now means another file. */
  knownTotal: number | null
  signal: AbortSignal
  segmentBytes?: number
  onProgress?: Received
  /** Told when more is safe on the device. */
  onKept?: Received
}

/** Rejects with a `DownloadError`. */
export async function downloadAudio(
  request: AudioRequest,
): Promise<{ bytes: number; total: number }> {
  const { folder, name, signal } = request
  const target = `${folder}/${name}`
  try {
    checkStop(signal)
    const finished = files.info(target)
    if (finished) return { bytes: finished.size, total: finished.size }
    const { total, hasRanges } = await probe(request.url, signal)
    if (total !== null && total > MAX_AUDIO_BYTES) throw new DownloadError('too-big')
    const fetched = await (hasRanges ? fetchInSegments : fetchWhole)(request, total)
    checkStop(signal)
    await files.move(fetched, target)
    const bytes = files.info(target)?.size ?? 0
    return { bytes, total: total ?? bytes }
  } catch (error) {
    throw signal.aborted ? new DownloadError('stopped') : downloadError(error)
  }
}

function checkStop(signal: AbortSignal) {
  if (signal.aborted) throw new DownloadError('stopped')
}

const sizeOf = (path: string) => files.info(path)?.size ?? 0

/** What may still be written, in bytes. */
async function room(): Promise<number> {
  const free = await files.freeBytes()
  return free === null ? Infinity : free - FREE_MARGIN_BYTES
}

/** Asks for the first byte, which shows how large the file is and whether it comes in parts. */
async function probe(url: string, signal: AbortSignal) {
  const reply = await http.fetch(url, {
    headers: { range: 'bytes=0-0', 'user-agent': USER_AGENT },
    signal,
    timeoutMs: PROBE_MS,
  })
  // Whole files come from servers that know no parts.
  reply.body?.cancel().catch(() => {})
  const hasRanges = reply.status === 206
  if (!hasRanges && reply.status !== 200) throw refusedBy(reply.status)
  const size = hasRanges
    ? /\/(\d+)$/.exec(reply.headers.get('content-range') ?? '')?.[1]
    : reply.headers.get('content-length')
  const total = Number(size)
  return { hasRanges, total: Number.isSafeInteger(total) && total > 0 ? total : null }
}

async function fetchInSegments(request: AudioRequest, total: number | null): Promise<string> {
  const { folder, knownTotal, signal, segmentBytes = SEGMENT_BYTES, onProgress, onKept } = request
  const part = `${folder}/audio.part`
  const segment = `${folder}/seg.tmp`
  const end = total ?? MAX_AUDIO_BYTES
  const isOther = knownTotal !== null && total !== null && knownTotal !== total
  if (isOther || sizeOf(part) > end) await files.remove(part)

  let kept = sizeOf(part)
  let isWhole = false
  onProgress?.(kept, total)
  onKept?.(kept, total)
  while (!isWhole && kept !== total) {
    checkStop(signal)
    if (kept >= end) {
      await files.remove(part)
      throw new DownloadError('too-big')
    }
    const wanted = Math.min(segmentBytes, end - kept)
    if ((await room()) < wanted) throw new DownloadError('disk-full')
    const start = kept
    const got = await transfer(request, segment, {
      headers: { range: `bytes=${start}-${start + wanted - 1}` },
      most: wanted,
      overflow: 'http',
      onBytes: bytes => onProgress?.(start + bytes, total),
    }).catch(async error => {
      // A server that sends more than the range may have sent something else before.
      const isOverflow = error instanceof DownloadError && error.code === 'http' && !error.status
      if (isOverflow) await files.remove(part)
      throw error
    })
    checkStop(signal)
    if (total !== null && got !== wanted) throw new DownloadError('offline')
    // Where the size isn't known, a short segment is the last one.
    isWhole = got < wanted
    if (got > 0) await files.appendFile(part, segment)
    await files.remove(segment)
    kept = sizeOf(part)
    onProgress?.(kept, total)
    onKept?.(kept, total)
  }
  if (kept === 0) throw new DownloadError('offline')
  return part
}

async function fetchWhole(request: AudioRequest, total: number | null): Promise<string> {
  const { folder, onProgress } = request
  const whole = `${folder}/seg.tmp`
  await files.remove(`${folder}/audio.part`)
  const free = await room()
  if (free < (total ?? 1)) throw new DownloadError('disk-full')
  const isTight = free < MAX_AUDIO_BYTES
  const limit: Pick<Transfer, 'most' | 'overflow'> =
    total !== null
      ? { most: total, overflow: 'http' }
      : { most: isTight ? free : MAX_AUDIO_BYTES, overflow: isTight ? 'disk-full' : 'too-big' }
  const got = await transfer(request, whole, {
    ...limit,
    onBytes: bytes => onProgress?.(bytes, total),
  })
  if (got === 0 || (total !== null && got !== total)) {
    await files.remove(whole)
    throw new DownloadError('offline')
  }
  onProgress?.(got, total ?? got)
  return whole
}

type Transfer = {
  headers?: Record<string, string>
  /** More bytes than that end the transfer, with this failure. */
  most: number
  overflow: DownloadFailure
  onBytes(bytes: number): void
}

/** Fetches into a file, and answers how many bytes it has. */
async function transfer(
  { url, signal }: Pick<AudioRequest, 'url' | 'signal'>,
  into: string,
  { headers, most, overflow, onBytes }: Transfer,
): Promise<number> {
  const cut = new AbortController()
  let failure: DownloadFailure | null = null
  let stall: ReturnType<typeof setTimeout>

  function cutOff(code: DownloadFailure) {
    failure ??= code
    cut.abort()
  }
  function waitOn() {
    clearTimeout(stall)
    stall = setTimeout(() => cutOff('offline'), STALL_MS)
  }
  const stop = () => cut.abort()
  signal.addEventListener('abort', stop)
  waitOn()
  try {
    await files.remove(into)
    await files.download(url, into, {
      headers: { 'user-agent': USER_AGENT, ...headers },
      signal: cut.signal,
      onProgress(bytes) {
        if (bytes > most) return cutOff(overflow)
        waitOn()
        onBytes(bytes)
      },
    })
    if (sizeOf(into) > most) throw new DownloadError(overflow)
    return sizeOf(into)
  } catch (error) {
    await files.remove(into)
    throw failure ? new DownloadError(failure) : error
  } finally {
    clearTimeout(stall!)
    signal.removeEventListener('abort', stop)
  }
}
