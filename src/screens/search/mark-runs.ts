import { wantedOf } from '@/core/wanted'
import type { TextRun } from '@/design/text/ta-layout'
import { markFound } from '@/ui/transcript/found'

/** So much stands before the first mark, in UTF-16 units. */
const CONTEXT = 40

/** A text with every place marked where it says what was searched for. */
export function markRuns(text: string, query: string): TextRun[] {
  const runs: TextRun[] = query.trim() ? markFound(text, wantedOf(query)) : [{ kind: 'text', text }]
  const [first, ...others] = runs
  if (others.length === 0 || first?.kind !== 'text' || first.text.length <= CONTEXT) return runs
  // Not from the middle of a character.
  const context = first.text.slice(-CONTEXT).replace(/^[\uDC00-\uDFFF]/, '')
  return [{ kind: 'text', text: `…${context}` }, ...others]
}
