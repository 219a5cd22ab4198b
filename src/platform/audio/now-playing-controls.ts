import type { FilePlayer, NowPlayingMetadata } from './file-player'
import type { NowPlayingCard } from './types'

/** Keeps the system's now-playing controls showing the current line. */
export function createNowPlayingControls(player: () => FilePlayer, currentCue: () => number) {
  let card: NowPlayingCard | null = null
  let subs: readonly string[] = []

  function update() {
    if (card) player().showControls(metadataOf(card, subs[currentCue()], currentCue()))
  }

  return {
    update,
    show(record: NowPlayingCard) {
      card = record
      subs = []
      try {
        update()
      } catch (error) {
        // The system would refuse the same record again at each line.
        card = null
        throw error
      }
    },
    setSubs(texts: readonly string[]) {
      subs = texts
      update()
    },
    hide() {
      card = null
      player().hideControls()
    },
  }
}

/** Returns the line, its Chinese if there is any, and the episode that it comes from. */
function metadataOf(
  card: NowPlayingCard,
  sub: string | undefined,
  cue: number,
): NowPlayingMetadata {
  const { title, artist, show, artworkUrl } = card
  const cueTitle = card.cueTitles[cue]
  if (!cueTitle) return { title, artist, album: show, artworkUrl }
  return sub
    ? { title: cueTitle, artist: sub, album: artist, artworkUrl }
    : { title: cueTitle, artist, album: show, artworkUrl }
}
