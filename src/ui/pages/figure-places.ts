type Placed = {
  /** How many sentences stand before it. */
  at: number
}

/**
 * For each picture of an article the index of the paragraph that it stands before; after all, their
 * number. A paragraph is one text, so that a picture in its midst follows it.
 */
export const placeFigures = (
  paragraphs: readonly { start: number }[],
  pictures: readonly Placed[],
): number[] =>
  pictures.map(({ at }) => {
    const next = paragraphs.findIndex(({ start }) => at <= start)
    return next < 0 ? paragraphs.length : next
  })
