import type { CardLines } from './deck'
import type { CardRecord } from './types'

/**
 * What the card shows while a cue is spoken: the cue, its Chinese line if there is one, and
 * where it comes from.
 */
export function cardLines(card: CardRecord, subs: readonly string[], cue: number): CardLines {
  const { title, artist, show, artworkUrl } = card
  const cueTitle = card.cueTitles[cue]
  if (!cueTitle) return { title, artist, album: show, artworkUrl }
  const sub = subs[cue]
  return sub
    ? { title: cueTitle, artist: sub, album: artist, artworkUrl }
    : { title: cueTitle, artist, album: show, artworkUrl }
}
