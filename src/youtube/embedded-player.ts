import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import type { PlayerStatus } from '@/playback/core/backend'
import type { VideoDriver } from '@/playback/core/external-backend'
import { at, textAt } from './page-data'

// What the site's embedded player and the window around it tell each other, each message a JSON
// text. The player reports by itself once it knows that somebody listens.

const STATE = { ended: 0, playing: 1, buffering: 3 }

export type EmbeddedNews = {
  /** It obeys from now on. */
  ready(): void
  status(status: PlayerStatus): void
  /** An advertisement has begun or ended. */
  ad(isPlaying: boolean): void
  /** It won't play the video: that is gone, or its owner allows it only on the site. */
  refused(): void
}

export type EmbeddedPlayer = VideoDriver & {
  /**
   * Tells the player that somebody listens. It misses what comes before its page is complete, and may
   * have taken the place of another.
   */
  listen(): void
  receive(message: unknown): void
}

export function createEmbeddedPlayer(
  videoId: string,
  post: (message: string) => void,
  news: EmbeddedNews,
): EmbeddedPlayer {
  let isReady = false
  let isAd = false
  let isLive = false
  let hasBegun = false
  let status: PlayerStatus = { positionMs: 0, durationMs: null, playing: false, ended: false }

  const say = (message: object) =>
    post(JSON.stringify({ ...message, id: videoId, channel: 'widget' }))
  const command = (func: string, ...args: unknown[]) => say({ event: 'command', func, args })

  function becomeReady() {
    if (isReady) return
    isReady = true
    command('addEventListener', 'onError')
    news.ready()
  }

  function take(info: unknown) {
    const shown = textAt(info, 'videoData', 'video_id')
    if (shown && (shown !== videoId) !== isAd) {
      isAd = !isAd
      news.ad(isAd)
    }
    if (shown === videoId) isLive = at(info, 'videoData', 'isLive') === true
    const next = statusFrom(info, status)
    if (next === status && !isAd) return
    // Meanwhile the video stands still, and the time told is not its own.
    status = isAd ? { ...status, playing: next.playing } : next
    hasBegun ||= status.playing
    // What is live is as long as it has gone on so far: its viewer would always be at the end.
    news.status(isLive ? { ...status, durationMs: null } : status)
  }

  return {
    listen() {
      isReady = false
      hasBegun = false
      say({ event: 'listening' })
    },
    receive(message) {
      const { event, info } = readMessage(message)
      if (event === 'onError') news.refused()
      if (event === 'initialDelivery' || event === 'onReady') becomeReady()
      if (event === 'initialDelivery' || event === 'infoDelivery') take(info)
    },
    play: () => command('playVideo'),
    pause: () => command('pauseVideo'),
    seekTo(ms) {
      status = { ...status, positionMs: ms }
      command('seekTo', ms / 1000, true)
      // A seek sets off a video that has not been played yet.
      if (!hasBegun) command('pauseVideo')
    },
    setRate: factor => command('setPlaybackRate', factor),
  }
}

function readMessage(message: unknown): { event?: unknown; info?: unknown } {
  const content = typeof message === 'string' && parseJson(message)
  return isRecord(content) ? content : {}
}

/** A report holds only what has changed; many are of no interest here. */
function statusFrom(info: unknown, last: PlayerStatus): PlayerStatus {
  const numberAt = (name: string) => {
    const value = at(info, name)
    return typeof value === 'number' ? value : undefined
  }
  const [sec, durationSec, state] = ['currentTime', 'duration', 'playerState'].map(numberAt)
  if (sec === undefined && !durationSec && state === undefined) return last
  const positionMs = sec === undefined ? last.positionMs : Math.round(sec * 1000)
  const durationMs = durationSec ? Math.round(durationSec * 1000) : last.durationMs
  if (state === undefined) return { ...last, positionMs, durationMs }
  const isLoadingOn = state === STATE.buffering && last.playing
  return {
    positionMs,
    durationMs,
    playing: state === STATE.playing || isLoadingOn,
    ended: state === STATE.ended,
  }
}
