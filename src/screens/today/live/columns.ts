import { type FeedCardView, plainText } from '../model/card'

/** A card in a column, with its index in the feed and its estimated height. */
export type CardPosition = { card: FeedCardView; pos: number; height: number }

/** Approximate height of a card's paddings and last line, which aren't part of the picture. */
const PADDING = 36
const TITLE = { size: 13.5, line: 18, maxLines: 3 }
const BODY = { size: 11.5, line: 18.4, maxLines: 4 }
const SIDES = 18

/**
 * Puts each card into the shortest column so far. Uses estimated heights, so that a card's column
 * depends only on the cards above it.
 */
export function inColumns(
  cards: readonly FeedCardView[],
  count: number,
  w: number,
): CardPosition[][] {
  const columns = Array.from({ length: count }, () => ({ height: 0, cards: [] as CardPosition[] }))
  for (const [pos, card] of cards.entries()) {
    const shortest = columns.reduce((a, b) => (b.height < a.height ? b : a))
    const height = estimateHeight(card, w)
    shortest.cards.push({ card, pos, height })
    shortest.height += height
  }
  return columns.map(({ cards }) => cards)
}

function estimateHeight({ look, title, show }: FeedCardView, w: number): number {
  const availableWidth = w - SIDES
  const face =
    'image' in look
      ? look.h
      : 38 +
        textHeight(look.look === 'quote' ? plainText(look.quote) : look.body, BODY, availableWidth)
  return (
    face + textHeight(title, show ? { ...TITLE, maxLines: 2 } : TITLE, availableWidth) + PADDING
  )
}

type TextMetrics = { size: number; line: number; maxLines: number }

function textHeight(
  text: string,
  { size, line, maxLines }: TextMetrics,
  availableWidth: number,
): number {
  let width = 0
  for (const character of text) width += character < '\u2e80' ? size * 0.55 : size
  return Math.min(maxLines, Math.ceil(width / availableWidth)) * line
}
