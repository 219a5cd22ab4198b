import type { StudyCue } from '@/analysis/item-study'
import { orderedHits, type SpeechHit } from '@/ui/transcript/hits'

type Place = { cue: StudyCue; hit: SpeechHit }

/** A speech point with all its occurrences. */
export type HitGroup = {
  key: string
  /** The first occurrence of the most frequent wording. */
  sample: SpeechHit
  /** All wordings, most frequent first. */
  texts: readonly string[]
  /** In order of the lines. */
  places: readonly Place[]
}

/** Groups the speech points of the lines, most frequent first. */
export function groupHits(cues: readonly StudyCue[]): HitGroup[] {
  const groups = new Map<string, Place[]>()
  for (const cue of cues) {
    for (const hit of orderedHits(cue)) {
      const places = groups.get(hit.groupKey)
      if (places) places.push({ cue, hit })
      else groups.set(hit.groupKey, [{ cue, hit }])
    }
  }
  return [...groups]
    .map(([key, places]) => {
      const texts = byFrequency(places.map(({ hit }) => hit.text))
      const { hit: sample } = places.find(({ hit }) => hit.text === texts[0])!
      return { key, sample, texts, places }
    })
    .sort((a, b) => b.places.length - a.places.length)
}

/** Removes duplicates, and sorts by frequency. Ties keep their order. */
function byFrequency(texts: readonly string[]): string[] {
  const counts = new Map<string, number>()
  for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + 1)
  return [...counts].sort(([, a], [, b]) => b - a).map(([text]) => text)
}

export const groupWords = ({ texts }: HitGroup): string => texts.slice(0, 3).join('・')

/** Returns the indexes of the lines that contain the point. */
export const cuesOf = ({ places }: HitGroup): number[] => [
  ...new Set(places.map(({ cue }) => cue.index)),
]

/** Returns the first line with a meaning. Skips introductions such as "接在句尾：". */
export function meaningHead(meaning: string): string {
  const lines = meaning.split('\n').filter(line => line.trim() !== '')
  const head = lines.find(line => !/[：:]\s*$/.test(line))
  return head === undefined ? (lines[0] ?? '') : head.trim().replace(/^・\s*/, '')
}
