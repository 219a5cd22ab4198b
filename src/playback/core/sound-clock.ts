import { usePlayback } from './playback-store'

// The player tells its position a few times a second, and at once where a seek leads. In between,
// the place of the sound is guessed here.

/** Where the sound stood, and when. */
let told = { ms: 0, at: 0 }
let speed = 1

const take = (ms: number) => {
  told = { ms, at: Date.now() }
}

// What else changes in the store, such as the readings of the lines, says nothing about the sound.
usePlayback.subscribe((now, before) => {
  if (now.positionMs !== before.positionMs || now.playing !== before.playing) take(now.positionMs)
})

export const soundClock = {
  /** The position in ms by now. */
  now(): number {
    const passedMs = usePlayback.getState().playing ? Date.now() - told.at : 0
    return told.ms + passedMs * speed
  },
  /** One that waits for data tells the same position again, and the guess begins there anew. */
  playerIsAt: take,
  /** A line that begins here has been told, which comes sooner than the position. */
  reached(ms: number) {
    if (soundClock.now() < ms) take(ms)
  },
  speed: () => speed,
  setSpeed(factor: number) {
    speed = factor
  },
}
