import type { CardLines, FilePlayer } from './file-player'
import type { CardRecord } from './types'

/** Keeps the system's now-playing controls showing the current line. */
export function createLineCard(player: () => FilePlayer, currentCue: () => number) {
  let card: CardRecord | null = null
  let subs: readonly string[] = []

  function draw() {
    if (card) player().showCard(cardLines(card, subs[currentCue()], currentCue()))
  }

  return {
    draw,
    show(record: CardRecord) {
      card = record
      subs = []
      try {
        draw()
      } catch (error) {
        // The system would refuse the same record again at each line.
        card = null
        throw error
      }
    },
    setSubs(texts: readonly string[]) {
      subs = texts
      draw()
    },
    hide() {
      card = null
      player().hideCard()
    },
  }
}

/** Returns the line, its Chinese if there is any, and the episode that it comes from. */
function cardLines(card: CardRecord, sub: string | undefined, cue: number): CardLines {
  const { title, artist, show, artworkUrl } = card
  const cueTitle = card.cueTitles[cue]
  if (!cueTitle) return { title, artist, album: show, artworkUrl }
  return sub
    ? { title: cueTitle, artist: sub, album: artist, artworkUrl }
    : { title: cueTitle, artist, album: show, artworkUrl }
}
