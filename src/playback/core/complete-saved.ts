import { type StudyCue, studyOf } from '@/analysis/item-study'
import { savedLinesOf, saveLine } from '@/core/db/accessors/saved'
import type { ItemKey, LineKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { analysisOf } from './saved-analysis'

/** Brings the readings of a line that was saved before they had come. */
export async function completeSaved(
  itemKey: ItemKey,
  { index, analysis }: StudyCue,
  key: LineKey,
): Promise<void> {
  if (analysis.blocks.length > 0) return
  const study = await studyOf(db, itemKey).catch(() => null)
  const cue = study?.[index]
  const saved = savedLinesOf(db, itemKey).find(saved => saved.key === key)
  if (!cue?.analysis.blocks.length || !saved) return
  const line = { ...saved.line, text: cue.text, analysis: analysisOf(cue) }
  saveLine(db, key, itemKey, saved.startMs, line)
}
