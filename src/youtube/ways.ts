import { isNetError, logReason } from '@/core/net/net-error'
import { tellsRequests } from '@/platform/web-view'
import { needsMark, sameWay, watchUrl } from './addresses'
import { playerRequest } from './clients'
import { captionsUrlOfPlayer } from './player-requests'
import { askService } from './service'
import { getSitePage } from './site-page'
import { readVideoInfo, trackBehind, type VideoInfo, type Withheld } from './video-info'
import { readWatchPage } from './watch-page'

// The site gives captions to some of its own clients and not to others, and which ones changes every
// few months. So they are asked for in several ways, the likeliest first.

/** `known` is what the ways before have told. Null where nothing came of it. */
type Way = (
  videoId: string,
  signal: AbortSignal,
  known: VideoInfo | null,
) => Promise<VideoInfo | null>

const asApp =
  (app: 'android' | 'ios'): Way =>
  async videoId =>
    readVideoInfo(await askService(playerRequest(app, videoId)))

const asVisitor: Way = async videoId => readWatchPage(await getSitePage(watchUrl(videoId)))

/** The site lets its own player play, and have, what it keeps from the app. */
const asPlayer: Way = async (videoId, signal, known) => {
  const isKept = known !== null && (known.tracks.length > 0 || known.withheld === 'login')
  const asked = tellsRequests && isKept ? await captionsUrlOfPlayer(videoId, signal) : null
  if (!known || asked === null) return null
  const tracks =
    known.tracks.length > 0
      ? known.tracks.map(track => ({ ...track, url: sameWay(asked, track.url) }))
      : [trackBehind(asked)].filter(track => track !== null)
  return { ...known, tracks }
}

const WAYS: readonly Way[] = [asApp('android'), asApp('ios'), asVisitor, asPlayer]

/** Why no way led to captions. */
export type Refusal = Withheld | 'none'

/**
 * Goes one way after the other until `use` could do with what it tells. It is given only captions
 * whose addresses answer, if any. Null then; rejects when the site is out of reach.
 */
export async function tryWays(
  videoId: string,
  signal: AbortSignal,
  use: (info: VideoInfo) => boolean | Promise<boolean>,
): Promise<Refusal | null> {
  let refusal: Refusal = 'refused'
  let known: VideoInfo | null = null
  for (const way of WAYS) {
    const info: VideoInfo | null = await unlessRefused(way(videoId, signal, known))
    if (signal.aborted) return null
    if (!info) continue
    const tracks = info.tracks.filter(({ url }) => !needsMark(url))
    if (await use({ ...info, tracks })) return null
    refusal = info.withheld ?? (info.tracks.length > 0 ? 'refused' : 'none')
    if (info.tracks.length > 0 || !known?.tracks.length) known = info
  }
  return refusal
}

/** Null when the site gives something else than what was asked for, or an error. */
export async function unlessRefused<T>(answer: Promise<T>): Promise<T | null> {
  try {
    return await answer
  } catch (error) {
    if (isNetError(error) && (error.kind === 'offline' || error.kind === 'timeout')) throw error
    console.warn('[Tavolin] YouTube 没给字幕，换个办法：', logReason(error))
    return null
  }
}
