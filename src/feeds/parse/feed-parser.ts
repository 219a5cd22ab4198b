import { laterPart } from '@/core/later-part'

/** What reads feeds in all their formats is too heavy for the first page. */
export const feedParser = laterPart<typeof import('./parse-feed').parseFeed>()
