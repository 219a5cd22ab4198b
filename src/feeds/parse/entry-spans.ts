/** Where an element begins and ends in the text of a document. */
export type Span = { start: number; end: number }

/**
 * The entries of a feed, found without parsing it: its items, or what Atom calls entries. One
 * that stands inside another belongs to that.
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
    // What is commented out was taken back, or is somebody's pattern for the next entry.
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
