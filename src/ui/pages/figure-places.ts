type Picture = {
  /** Number of sentences before the picture. */
  at: number
}

/**
 * Returns the index of the paragraph that each picture precedes, or the number of paragraphs for
 * pictures at the end. Paragraphs aren't split, so a picture from the middle of one follows it.
 */
export const placeFigures = (
  paragraphs: readonly { start: number }[],
  pictures: readonly Picture[],
): number[] =>
  pictures.map(({ at }) => {
    const next = paragraphs.findIndex(({ start }) => at <= start)
    return next < 0 ? paragraphs.length : next
  })
