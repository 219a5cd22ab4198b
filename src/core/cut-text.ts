import { graphemeSegments } from 'unicode-segmenter/grapheme'

/** As many whole characters from the start of a text as fit into so many UTF-16 units. */
export function cutText(text: string, maxUnits: number): string {
  if (text.length <= maxUnits) return text
  let end = 0
  for (const { index, segment } of graphemeSegments(text)) {
    if (index + segment.length > maxUnits) break
    end = index + segment.length
  }
  return text.slice(0, end)
}
