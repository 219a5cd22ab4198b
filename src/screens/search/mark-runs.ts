import { escaped } from '@/core/escaped'
import type { TextRun } from '@/design/text/ta-layout'

/** So much stands before the first mark, in UTF-16 units. */
const CONTEXT = 40

/** A text with every place marked where it says what was searched for. */
export function markRuns(text: string, query: string): TextRun[] {
  const wanted = escaped(query.trim())
  // Lower-casing both instead would move the places: "İ" becomes longer.
  const hits = wanted ? [...text.matchAll(new RegExp(wanted, 'giu'))] : []
  if (hits.length === 0) return [{ kind: 'text', text }]

  const runs: TextRun[] = []
  const addText = (text: string) => {
    if (text) runs.push({ kind: 'text', text })
  }
  let end = Math.max(0, hits[0]!.index - CONTEXT)
  if (end > 0) {
    addText('…')
    // Not from the middle of a character.
    if (/[\uDC00-\uDFFF]/.test(text[end]!)) end += 1
  }
  for (const { 0: hit, index } of hits) {
    addText(text.slice(end, index))
    runs.push({ kind: 'mark', mark: 'search', text: hit })
    end = index + hit.length
  }
  addText(text.slice(end))
  return runs
}
