import type { FilePlayer } from './file-player'

/** A step of this size between two copies of the same speech is not heard. */
const IN_STEP_MS = 10
const TOLERABLE_MS = 60
const ATTEMPTS = 6
/** How long a player runs after a seek until its position is steady. */
const STEADY_AFTER_MS = 200

/**
 * Brings a deck that nobody hears yet to where the other one is, playing or paused like it.
 * A player loses some time while it starts: each attempt gives it the head start that the one
 * before it lacked. `wait` rejects when there is no use in going on.
 */
export async function synchronizePlayers(
  follower: FilePlayer,
  leader: FilePlayer,
  wait: (ms: number) => Promise<void>,
) {
  let headStartMs = 0
  let behindMs = Infinity
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const { positionMs, playing } = leader.status()
    if (playing) follower.play()
    else follower.pause()
    await follower.seek(positionMs + (playing ? headStartMs : 0))
    await wait(playing ? STEADY_AFTER_MS : 0)
    const now = leader.status()
    const follows = follower.status()
    // The listener may have paused or gone on meanwhile, and a browser may refuse to let it sound.
    const areAlike = now.playing === playing && follows.playing === playing
    behindMs = areAlike ? now.positionMs - follows.positionMs : Infinity
    if (Math.abs(behindMs) <= IN_STEP_MS) return
    // More than this is no slow start: the listener has sought or paused meanwhile.
    if (Math.abs(behindMs) < 1000) headStartMs += behindMs
  }
  if (Math.abs(behindMs) > TOLERABLE_MS) {
    throw new Error(`The new file stays ${Math.round(behindMs)} ms behind`)
  }
}
