import { SAMPLE_RATE, type SoundPiece } from './sound'
import type { RecognitionAnswer } from './types'

type HeardParts = Required<Pick<RecognitionAnswer, 'segments' | 'words'>>

export type HeardWindow = HeardParts & {
  /** Where to go on: what follows was cut off in the middle of a sentence. */
  heardSec: number
}

/** Models hear at most so much at once, and take as long for less. */
const MOST_SAMPLES = 30 * SAMPLE_RATE
const LEAST_SAMPLES = 20 * SAMPLE_RATE
/** In less than this nothing is said, and models make something up. */
const LEAST_VOLUME = 0.003
const SHORTEST_SAMPLES = SAMPLE_RATE / 4

/** Recognises sound of any length, window by window. */
export async function hearFile(
  sound: AsyncIterable<SoundPiece>,
  hear: (samples: Float32Array) => Promise<HeardWindow>,
  onFraction: (fraction: number) => void,
): Promise<HeardParts & { durationSec: number }> {
  const words: HeardWindow['words'][number][] = []
  const segments: HeardWindow['segments'][number][] = []
  let waiting = new Float32Array()
  let heardSamples = 0

  const hearNext = async (length: number) => {
    const samples = waiting.slice(0, length)
    let heardLength = length
    if (length >= SHORTEST_SAMPLES && samples.some(sample => Math.abs(sample) > LEAST_VOLUME)) {
      const startSec = heardSamples / SAMPLE_RATE
      const window = await hear(samples)
      const moved = <T extends { start?: number; end?: number }>(timed: T): T => ({
        ...timed,
        start: startSec + (timed.start ?? 0),
        end: startSec + (timed.end ?? timed.start ?? 0),
      })
      words.push(...window.words.map(moved))
      segments.push(...window.segments.map(moved))
      heardLength = Math.min(length, Math.round(window.heardSec * SAMPLE_RATE))
    }
    waiting = waiting.subarray(heardLength)
    heardSamples += heardLength
  }

  const hearDownTo = async (rest: number, fileSamples: number) => {
    while (waiting.length > rest) {
      await hearNext(waiting.length > MOST_SAMPLES ? quietestPlace(waiting) : waiting.length)
      onFraction(heardSamples / fileSamples)
    }
  }

  for await (const { samples, readShare } of sound) {
    const joined = new Float32Array(waiting.length + samples.length)
    joined.set(waiting)
    joined.set(samples, waiting.length)
    waiting = joined
    await hearDownTo(MOST_SAMPLES, (heardSamples + waiting.length) / readShare)
  }
  await hearDownTo(0, heardSamples + waiting.length)
  return { durationSec: heardSamples / SAMPLE_RATE, segments, words }
}

const QUIET_SAMPLES = SAMPLE_RATE / 10

/** Where a window may end without cutting a word. */
function quietestPlace(samples: Float32Array): number {
  let quietest = MOST_SAMPLES
  let least = Number.POSITIVE_INFINITY
  for (let at = LEAST_SAMPLES; at + QUIET_SAMPLES <= MOST_SAMPLES; at += QUIET_SAMPLES / 2) {
    const volume = samples
      .subarray(at, at + QUIET_SAMPLES)
      .reduce((sum, sample) => sum + sample * sample, 0)
    if (volume <= least) {
      least = volume
      quietest = at + QUIET_SAMPLES / 2
    }
  }
  return quietest
}
