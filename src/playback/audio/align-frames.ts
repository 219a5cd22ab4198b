import type { AudioSignature } from './signature'

/** A stretch that two copies share: `frames` equal hashes from these two places on. */
export type FrameRun = { ref: number; local: number; frames: number }

/** About a second. Shorter runs are chance, and shorter gaps within one are damage. */
const LEAST_FRAMES = 38

/** The stretches of the reference that the local copy holds too, in their common order. */
export function alignFrames(ref: Uint32Array, local: Uint32Array): FrameRun[] {
  const runs = bridge(findRuns(ref, local)).filter(run => run.frames >= LEAST_FRAMES)
  return growBack(bestChain(runs), ref, local)
}

/** Silence and jingles have the same frames in several places: only a frame of its own starts. */
function findRuns(ref: Uint32Array, local: Uint32Array): FrameRun[] {
  const places = new Map<number, number | null>()
  ref.forEach((hash, place) => {
    places.set(hash, places.has(hash) ? null : place)
  })
  const runs: FrameRun[] = []
  let run: FrameRun | null = null
  local.forEach((hash, place) => {
    if (run && ref[run.ref + run.frames] === hash) {
      run.frames++
      return
    }
    const start = places.get(hash) ?? null
    run = start === null ? null : { ref: start, local: place, frames: 1 }
    if (run) runs.push(run)
  })
  return runs
}

/** Joins neighbours between which only a few frames differ. */
function bridge(runs: readonly FrameRun[]): FrameRun[] {
  const joined: FrameRun[] = []
  for (const run of runs) {
    const last = joined.at(-1)
    const isInStep = last && run.local - run.ref === last.local - last.ref
    if (isInStep && run.ref - (last.ref + last.frames) <= LEAST_FRAMES) {
      last.frames = run.ref + run.frames - last.ref
    } else joined.push(run)
  }
  return joined
}

type Link = { run: FrameRun; score: number; before: Link | null; overlap: number }

/**
 * The runs that keep their order in both copies and together cover the most. Where two overlap
 * in the reference, the later one gives way.
 */
function bestChain(runs: readonly FrameRun[]): FrameRun[] {
  const links: Link[] = []
  let best: Link | null = null
  for (const run of runs) {
    const link: Link = { run, score: run.frames, before: null, overlap: 0 }
    for (const before of links) {
      const overlap = Math.max(0, before.run.ref + before.run.frames - run.ref)
      const score = before.score + run.frames - overlap
      const fits = before.run.ref < run.ref && overlap < Math.min(LEAST_FRAMES, run.frames)
      if (fits && score > link.score) Object.assign(link, { score, before, overlap })
    }
    links.push(link)
    if (!best || link.score > best.score) best = link
  }
  const chain: FrameRun[] = []
  for (let link = best; link; link = link.before) {
    const { run, overlap } = link
    chain.unshift({
      ref: run.ref + overlap,
      local: run.local + overlap,
      frames: run.frames - overlap,
    })
  }
  return chain
}

/** Takes in the equal frames before each run, with which it could not start. */
function growBack(chain: readonly FrameRun[], ref: Uint32Array, local: Uint32Array): FrameRun[] {
  let refEnd = 0
  let localEnd = 0
  return chain.map(run => {
    let back = 0
    while (
      run.ref - back > refEnd &&
      run.local - back > localEnd &&
      ref[run.ref - back - 1] === local[run.local - back - 1]
    ) {
      back++
    }
    refEnd = run.ref + run.frames
    localEnd = run.local + run.frames
    return { ref: run.ref - back, local: run.local - back, frames: run.frames + back }
  })
}

/**
 * A stretch `ms` long that begins at `refMs` on the standard timeline, that of the copy which a
 * transcript was made from, and at `localMs` in the copy on this device.
 */
export type TimeSegment = { refMs: number; localMs: number; ms: number }

/** What two copies share, by time. */
export type TimeMap = TimeSegment[]

/** Frames of another length come from another encoding, which shares nothing. */
const MOST_DIFFERENCE_MS = 0.000_001

export function timeMapOf(ref: AudioSignature, local: AudioSignature): TimeMap {
  const { frameMs } = ref
  if (Math.abs(frameMs - local.frameMs) > MOST_DIFFERENCE_MS) return []
  return alignFrames(ref.hashes, local.hashes).map(run => ({
    refMs: run.ref * frameMs,
    localMs: run.local * frameMs,
    ms: run.frames * frameMs,
  }))
}
