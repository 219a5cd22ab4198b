import type { StudyCue } from '@/analysis/item-study'
import { lineKey } from '@/core/db/keys'
import type { SavedLine } from '@/core/db/saved-records'
import { joinDot } from '@/core/labels'
import type { TextRun } from '@/design/text/ta-layout'
import { orderedHits } from '@/design/transcript/hits'
import { type SpeechPoint, speechPointsOf } from '@/design/transcript/points'
import { analysisOf } from '@/playback/core/saved-analysis'
import type { ArticleRow, ArticleView } from './types'

export const pad2 = (n: number): string => String(n).padStart(2, '0')

export const counterLabel = (n: number, total: number): string => `${pad2(n)}/${pad2(total)}`

export const minutesLabel = (minutes: number): string => `约 ${minutes} 分`

export const linesLabel = (count: number): string => `${count} 句`

const CHARACTERS_PER_MINUTE = 400

export const readMinutesOf = (characters: number): number =>
  Math.max(1, Math.round(characters / CHARACTERS_PER_MINUTE))

/** Who wrote it, and then the facts that are known. */
export function articleMeta(byline: string | null, facts: readonly string[]): TextRun[] {
  const known = joinDot(...facts)
  const runs: TextRun[] = byline
    ? [{ kind: 'text', text: byline, style: { family: 'jp', size: 13 } }]
    : []
  if (known) runs.push({ kind: 'text', text: byline ? ` · ${known}` : known })
  return runs
}

export type NumberedPoint = SpeechPoint & { ruleId: string }

export function pointsOf(cue: Pick<StudyCue, 'analysis'>): NumberedPoint[] {
  const hits = orderedHits(cue)
  return speechPointsOf(cue).map((point, i) => ({ ...point, ruleId: hits[i]!.ruleId }))
}

export const pointCountOf = (lines: readonly ArticleRow[]): number =>
  lines.reduce((sum, { cue }) => sum + orderedHits(cue).length, 0)

/** The record that a saved sentence becomes. */
export function savedLineOf(
  { key, sourceTitle, title }: ArticleView,
  { cue }: ArticleRow,
  savedAt: string,
): SavedLine {
  return {
    v: 1,
    key: lineKey(key, { sentence: cue.index }),
    source: { kind: 'article', show: sourceTitle, episode: title, episodeKey: key },
    startMs: cue.begin,
    endMs: cue.end,
    sentence: cue.index,
    text: cue.text,
    analysis: analysisOf(cue),
    ...(cue.zh && { zh: cue.zh }),
    savedAt,
  }
}
