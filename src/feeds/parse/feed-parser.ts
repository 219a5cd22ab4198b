import { deferred } from '@/core/deferred'

/** A lazy chunk, because parsers for all feed formats are too big for the first page. */
export const feedParser = deferred<typeof import('./parse-feed').parseFeed>()
