import { isLocalItem, localMediaUri } from '@/books/local/media-file'
import type { DbItem } from '@/core/db/schema'
import { secureUrl } from '@/core/net/get-text'
import { logKey, logReason } from '@/core/net/net-error'
import { mayBeUnreachable } from '@/core/net/unreachable-hosts'
import { hasLocalStandard } from '../audio/align-cues'
import { localAudioUri } from '../audio/offline-audio'
import { playCacheUri, resolveAudioUrl } from '../audio/play-cache'
import type { PlayerBackend } from './backend'
import { externalBackend } from './external-backend'
import { nativeBackend } from './native-bridge'
import { inTime, Overtaken, step } from './request'

// Where an item's sound comes from.

export type Media =
  | { kind: 'video'; backend: PlayerBackend }
  /** One of the user's own files; null when it is gone. */
  | { kind: 'own'; backend: PlayerBackend; file: string | null }
  | { kind: 'remote'; backend: PlayerBackend; url: string }

export type PlayError = 'insecure' | 'unreachable' | 'load' | 'gone' | 'format'

/** Null for what can't be played. */
export function mediaOf(item: DbItem | null): Media | null {
  const backend = nativeBackend
  // Of the user's own videos the sound is played.
  if (item && isLocalItem(item.key)) return { kind: 'own', backend, file: localMediaUri(item) }
  if (item?.kind === 'video') return { kind: 'video', backend: externalBackend }
  return item?.audioUrl ? { kind: 'remote', backend, url: item.audioUrl } : null
}

/** Loads the copy on the device if there is one. Gives the address when it streams, else null. */
export async function openMedia(
  item: DbItem,
  media: Media,
  request: AbortSignal,
): Promise<string | null> {
  const { backend } = media
  const load = (address: string) => step(request, inTime(backend.load(address)))
  if (media.kind !== 'remote') {
    const address = media.kind === 'own' ? media.file : item.key
    if (!address) throw new Error('the file is gone')
    await load(address)
    return null
  }
  const copy = localAudioUri(item.key, Date.now()) ?? playCacheUri(item.key)
  if (copy) {
    try {
      await load(copy)
      return null
    } catch (error) {
      if (error instanceof Overtaken) throw error
      const reason = logReason(error)
      console.warn('[Tavolin] 下载的音频打不开，改放网络地址：', logKey(item.key), reason)
    }
  }
  const url = secureUrl(media.url)
  // What is fetched meanwhile has to come from where the stream does.
  const address = hasLocalStandard(item.key) ? await step(request, resolveAudioUrl(url)) : url
  await load(address)
  return address
}

/** Why the item can't be heard, as far as its address tells. */
export function errorOf(media: Media): PlayError {
  if (media.kind === 'own') return media.file ? 'format' : 'gone'
  if (media.kind !== 'remote') return 'load'
  if (!/^https:/i.test(media.url)) return 'insecure'
  return mayBeUnreachable(media.url) ? 'unreachable' : 'load'
}
