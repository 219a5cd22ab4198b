import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { isLocalItem, localMediaUri } from '@/core/files/media-file'
import { secureUrl } from '@/core/net/get-text'
import { isNetError, logKey, logReason, NetError } from '@/core/net/net-error'
import { mayBeUnreachable } from '@/core/net/unreachable-hosts'
import { findAudioAgain } from '@/downloads/audio-address'
import { DownloadError } from '@/downloads/download-error'
import { localAudioUri } from '@/downloads/offline-audio'
import type { FetchCopy } from '@/platform/audio/types'
import { withTimeout } from '@/platform/with-timeout'
import { hasLocalStandard } from '../audio/align-cues'
import { playCacheUri, refusalOf, resolveAudioUrl } from '../audio/play-cache'
import { copyIfUneven } from '../audio/uneven-stream'
import type { PlayerBackend } from './backend'
import { externalBackend } from './external-backend'
import { nativeBackend } from './native-bridge'
import { Superseded, unlessSuperseded } from './request'

// Where an item's sound comes from.

export type Media =
  /** Plays in the view that shows it. Only the user's own have a file. */
  | { kind: 'video'; backend: PlayerBackend; file?: string | null }
  /** One of the user's own files; null when it is gone. */
  | { kind: 'own'; backend: PlayerBackend; file: string | null }
  | { kind: 'remote'; backend: PlayerBackend; url: string }

export type PlayError =
  'insecure' | 'unreachable' | 'expired' | 'load' | 'gone' | 'format' | 'output'

/** A server needn't answer. */
const LOAD_MS = 20_000

/** Null for what can't be played. */
export function mediaOf(item: DbItem | null): Media | null {
  const backend = nativeBackend
  const own = item && isLocalItem(item.key) ? { file: localMediaUri(item) } : null
  if (item?.kind === 'video') return { kind: 'video', backend: externalBackend, ...own }
  if (own) return { kind: 'own', backend, ...own }
  return item?.audioUrl ? { kind: 'remote', backend, url: item.audioUrl } : null
}

/**
 * Loads the copy on the device if there is one. Gives the address when it streams, else null.
 * `playsAtOnce` is asked at each load: the listener may have paused since the one before.
 */
export async function openMedia(
  item: DbItem,
  media: Media,
  request: AbortSignal,
  playsAtOnce: () => boolean,
): Promise<string | null> {
  const { backend } = media
  const waitFor = <T>(work: Promise<T>) =>
    unlessSuperseded(request, withTimeout(work, LOAD_MS, new NetError('timeout')))
  const load = (address: string, fetchCopy?: FetchCopy) =>
    waitFor(backend.load(address, playsAtOnce(), fetchCopy))
  if (media.kind !== 'remote') {
    if (media.file === null) throw new Error('the file is gone')
    await load(media.kind === 'own' ? media.file : item.key)
    return null
  }
  const copy = localAudioUri(item.key, Date.now()) ?? playCacheUri(item.key)
  if (copy) {
    try {
      await load(copy)
      return null
    } catch (error) {
      if (error instanceof Superseded) throw error
      const reason = logReason(error)
      console.warn('[Tavolin] 下载的音频打不开，改放网络地址：', logKey(item.key), reason)
    }
  }
  const stream = async (url: string) => {
    // What is fetched meanwhile has to come from where the stream does.
    const address = hasLocalStandard(item.key)
      ? await unlessSuperseded(request, resolveAudioUrl(url))
      : url
    await load(address, copyIfUneven(item.key, address, item.audioType))
    return address
  }
  const url = secureUrl(media.url)
  try {
    return await stream(url)
  } catch (error) {
    // Who waits for a silent server has waited long enough.
    if (error instanceof Superseded || isNetError(error)) throw error
    const moved = await waitFor(findAudioAgain(db, item.key))
    if (moved === url) throw (await unlessSuperseded(request, refusalOf(url))) ?? error
    return stream(moved)
  }
}

/** Why the item can't be heard, as far as its address and what came of it tell. */
export function errorOf(media: Media, reason?: unknown): PlayError {
  if (media.kind !== 'remote') {
    if (media.file === undefined) return 'load'
    return media.file ? 'format' : 'gone'
  }
  if (!/^https:/i.test(media.url)) return 'insecure'
  if (reason instanceof DownloadError && reason.code === 'expired') return 'expired'
  return mayBeUnreachable(media.url) ? 'unreachable' : 'load'
}
