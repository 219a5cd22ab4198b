import { clockLabel } from '@/core/labels'
import type { ArtName } from '@/design/art/Art'
import type { VideoOutcome } from '@/scenes/data/video-outcome'
import { useDemo } from '@/scenes/demo'
import type { FixtureWorld } from '@/scenes/fixtures'

/** A video of the demo world, without its lines. */
export type VideoView = {
  title: string
  channel: string
  sourceKey: string
  /** The video's web page. */
  url?: string
  poster?: ArtName
  /** The result of opening the video. */
  outcome?: VideoOutcome
  hasLines: boolean
  time: string
  /** How much has been played, from 0 to 1. */
  progress: number
  /** Up to three more videos of the channel that can be watched in the app, newest first. */
  others: FixtureWorld['items']
  /** Number of videos on the channel. */
  channelCount: number
}

export const useVideoView = (itemKey: string): VideoView | null => videoViewOf(useDemo(), itemKey)

/** Returns null if the item isn't a video. */
export function videoViewOf(world: FixtureWorld, itemKey: string): VideoView | null {
  const item = world.items.find(({ key }) => key === itemKey)
  if (item?.kind !== 'video') return null
  const { title, sourceKey, url, thumb, durationSec } = item
  const source = world.sources.find(({ key }) => key === sourceKey)
  const outcome = world.videoOutcome[itemKey]
  const position = outcome?.loadingAt ?? outcome?.position ?? '0:00'
  const duration = durationSec ? clockLabel(durationSec) : outcome?.duration
  const ofChannel = world.items.filter(other => other.sourceKey === sourceKey)
  return {
    title,
    channel: source?.title ?? '',
    sourceKey,
    url,
    poster: thumb,
    outcome,
    hasLines: world.studies.some(study => study.itemKey === itemKey && study.cues.length > 0),
    time: duration ? `${position} / ${duration}` : position,
    progress: duration ? secondsOf(position) / secondsOf(duration) : 0,
    others: ofChannel
      .filter(({ key }) => key !== itemKey && world.videoOutcome[key]?.outcome !== 'blocked')
      .sort((a, b) => (b.publishedAt ?? '').localeCompare(a.publishedAt ?? ''))
      .slice(0, 3),
    channelCount: source?.itemCount ?? ofChannel.length,
  }
}

/** Converts a time such as "4:12". */
const secondsOf = (clock: string) =>
  clock.split(':').reduce((sum, part) => 60 * sum + Number(part), 0)
