import { laterPart } from '@/core/later-part'

/** A lazy chunk, because parsers for all feed formats are too big for the first page. */
export const feedParser = laterPart<typeof import('./parse-feed').parseFeed>()
