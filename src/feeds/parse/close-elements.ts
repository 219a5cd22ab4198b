/**
 * Matches CDATA, a comment, a tag with its attributes, or text. The first two can contain any
 * character.
 */
const PART =
  /<!\[CDATA\[[\s\S]*?(?:\]\]>|$)|<!--[\s\S]*?(?:-->|$)|<(\/?)([a-z_][^\s<>/]*)([^<>]*)>|[^<]+|</gi

/** Elements that contain a feed's entries. */
const AROUND_ENTRIES = /^(?:rss|channel|feed|rdf:rdf)$/i

/** Closes all elements in the head of a feed that have no end tag. */
export function closeElements(head: string): string {
  const parts = Array.from(head.matchAll(PART), ([text, slash, name = '', attributes = '']) => ({
    text,
    name,
    attributes,
    isEnd: slash === '/',
  }))
  const open: number[] = []
  const openCounts = new Map<string, number>()
  /** Missing end tags, by the part that they follow. */
  const ends = parts.map(() => '')
  const leave = () => {
    const at = open.pop()!
    const { name } = parts[at]!
    openCounts.set(name, openCounts.get(name)! - 1)
    return at
  }
  /** Closes an element that has no end tag, after the part `last` at the latest. */
  const close = (at: number, last: number) => {
    const { name, attributes } = parts[at]!
    let end = at
    while (end < last && isText(parts[end + 1]!.text)) end++
    const hasText = parts.slice(at + 1, end + 1).some(({ text }) => text.trim() !== '')
    // An element with neither text nor attributes is a container.
    ends[hasText || attributes.trim() ? end : last] += `</${name}>`
  }
  for (const [at, { name, attributes, isEnd }] of parts.entries()) {
    if (name === '' || attributes.endsWith('/')) continue
    if (!isEnd) {
      open.push(at)
      openCounts.set(name, (openCounts.get(name) ?? 0) + 1)
    } else if (openCounts.get(name)) {
      for (let inner = leave(); parts[inner]!.name !== name; inner = leave()) close(inner, at - 1)
    } else parts[at]!.text = ''
  }
  while (open.length > 0) {
    const at = leave()
    if (!AROUND_ENTRIES.test(parts[at]!.name)) close(at, parts.length - 1)
  }
  return parts.map(({ text }, at) => text + ends[at]).join('')
}

const isText = (part: string) => !part.startsWith('<') || part.startsWith('<![CDATA[')
