import type { SpeechCat } from '@/analysis/rules/speech-cats'
import { ITEM } from '@/core/state/demo-ids'

/** A section of an item. If it was played, its colour can show the category of a speech point. */
export type MinimapBar = { h: number; tone: 'played' | 'current' | 'unplayed' | SpeechCat }

const HEIGHTS = [
  9, 15, 7, 13, 20, 8, 14, 11, 18, 12, 10, 16, 9, 19, 21, 8, 13, 17, 10, 20, 12, 7, 15, 11, 18, 9,
  14, 12, 16, 10, 13, 8,
]

const SHORT: Record<string, MinimapBar['tone']> = { p: 'played', c: 'current' }

/** Creates bars from a pattern with one word for each. Bars without a word are unplayed. */
function barsOf(pattern: string): MinimapBar[] {
  const words = pattern.split(' ')
  const toneAt = (place: number) => {
    const word = words[place] ?? 'unplayed'
    return SHORT[word] ?? (word as MinimapBar['tone'])
  }
  return HEIGHTS.map((h, place) => ({ h, tone: toneAt(place) }))
}

const HALF_WAY = 'p p kansai p p shukuyaku p p zokugo p kansai c c'

export const MINIMAPS: Record<string, MinimapBar[]> = {
  [ITEM.ep128]: barsOf(HALF_WAY),
  [ITEM.ep57]: barsOf('p p casual p p shukuyaku p p zokugo p c p shukuyaku p p casual p p rough c'),
  [ITEM.shitamachi2]: barsOf(HALF_WAY),
}
