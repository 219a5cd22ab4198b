/** The start and end of an element in a document's text. */
export type Span = { start: number; end: number }

/**
 * Finds the entries of a feed (`item`, or `entry` in Atom) without parsing it. A nested entry
 * counts as part of the outer one.
 */
export function entrySpans(text: string): Span[] {
  const items = elementSpans(text, 'item')
  return items.length > 0 ? items : elementSpans(text, 'entry')
}

function elementSpans(text: string, name: string): Span[] {
  const opening = new RegExp(`<${name}[\\s>]|<!--|<!\\[CDATA\\[`, 'gi')
  const closing = new RegExp(`</${name}>`, 'gi')
  const spans: Span[] = []
  for (let match = opening.exec(text); match; match = opening.exec(text)) {
    // Skip commented-out entries, which were withdrawn or are templates.
    if (match[0].startsWith('<!')) {
      const end = text.indexOf(match[0] === '<!--' ? '-->' : ']]>', match.index)
      if (end < 0) break
      opening.lastIndex = end
      continue
    }
    closing.lastIndex = match.index
    if (!closing.test(text)) break
    spans.push({ start: match.index, end: closing.lastIndex })
    opening.lastIndex = closing.lastIndex
  }
  return spans
}
