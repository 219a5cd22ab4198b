import { file } from './file'
import type { Sites } from './world'

/** 64 s long, with a beep on each whole second. */
const episode = file('episode.mp3', 'audio/mpeg')

export const podcasts: Sites = {
  'podcast.example/feed.xml': file('feed.xml', 'application/rss+xml; charset=utf-8'),
  'podcast.example/audio/1.mp3': episode,
  'podcast.example/audio/2.mp3': episode,
  'podcast.example/audio/3.mp3': episode,
  'podcast.example/audio/no-ranges.mp3': file('episode.mp3', 'audio/mpeg', { ranges: false }),
}
