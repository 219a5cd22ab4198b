import { detectRssFeed, parseFeed as read } from 'feedsmith'
import { closeElements } from './close-elements'
import { entrySpans } from './entry-spans'

/** The parser uses nothing of a document type, but refuses the whole feed for some of them. */
const withoutDoctype = (text: string) =>
  text.replace(/<(!DOCTYPE[\s\S]*|[a-z])/i, rest =>
    rest.replace(/^<!DOCTYPE[^[>]*(\[[\s\S]*?\]\s*)?>/i, ''),
  )

/**
 * The people of RSS, whom the app doesn't name. The parser looks for a name and an address in them,
 * which takes it minutes for a text of nothing but brackets.
 */
const PEOPLE = /<(\/?)(author|managingeditor|webmaster)(?=[\s>])/gi

/** The parser takes "24:51" for a duration, but not with blanks or CDATA marks around it. */
const NUMBERS =
  /(<itunes:(?:duration|episode)>)\s*(?:<!\[CDATA\[\s*)?([\d:]+)\s*(?:\]\]>\s*)?(?=<\/)/gi

/** Reads a feed as far as it can be read. Throws for a text that is none. */
export function readDocument(text: string) {
  let document = withoutDoctype(text)
  if (detectRssFeed(document))
    document = document.replace(PEOPLE, '<$1unread').replace(NUMBERS, '$1$2')
  const whole = tryToRead(document)
  // An element that somebody forgot to close can have taken in all that follows it.
  if (whole && (hasEntries(whole) || entrySpans(document).length === 0)) return whole
  try {
    return readBroken(document)
  } catch (error) {
    if (whole) return whole
    throw error
  }
}

const hasEntries = ({ format, feed }: Document): boolean =>
  format === 'json' || ((format === 'atom' ? feed.entries : feed.items)?.length ?? 0) > 0

type Document = ReturnType<typeof read<string>>

function tryToRead(document: string): Document | null {
  try {
    return read(document)
  } catch {
    return null
  }
}

/** A broken entry costs only itself, and a feed that breaks off only what comes after the last. */
function readBroken(document: string): Document {
  const spans = entrySpans(document)
  const textOf = (start?: number, end?: number) => withoutBareBrackets(document.slice(start, end))
  const head = closeElements(textOf(0, spans[0]?.start))
  const entries = spans.map(({ start, end }) => textOf(start, end))
  const foot = spans.length > 0 ? textOf(spans.at(-1)?.end) : ''
  return (
    tryToRead(head + entries.join('') + foot) ??
    tryToRead(head + entries.join('')) ??
    read(head + entries.filter(entry => tryToRead(head + entry)).join(''))
  )
}

/** Writes as text the "<" that begins no tag, as in "I <3 Tokyo". */
const withoutBareBrackets = (text: string) =>
  text.replace(BARE_BRACKET, part => (part === '<' ? '&lt;' : part))

/** Or, to leave them as they are, what may hold any sign. */
const BARE_BRACKET = /<!\[CDATA\[[\s\S]*?(?:\]\]>|$)|<!--[\s\S]*?(?:-->|$)|<(?![a-z_!?]|\/[a-z_])/gi
