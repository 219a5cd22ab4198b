import { decodeHTML } from 'entities'

// Show notes are long, and the phone's JavaScript engine is too slow for an HTML tokenizer that
// visits every character. So this jumps from one "<" to the next.

/** Block elements, with their end tags: "p" and "/p". */
const BLOCK_TAGS = new Set(
  (
    'address article aside blockquote br center dd details dialog dir div dl dt fieldset ' +
    'figcaption figure footer form h1 h2 h3 h4 h5 h6 header hr li main menu nav ol option p ' +
    'pre section summary table tr ul'
  )
    .split(' ')
    .flatMap(name => [name, `/${name}`]),
)

/** Elements whose content browsers don't render, or only as a fallback. */
const HIDDEN_ELEMENTS = new Set(
  'audio canvas iframe noscript object script style svg template textarea title video'.split(' '),
)

/**
 * Elements with furigana, for `leaveOut`: in plain text, the readings would end up between the
 * words.
 */
export const FURIGANA_TAGS = ['rt', 'rp']
/** The end tags of `FURIGANA_TAGS` are optional, so one of these tags ends them. */
const AFTER_READING = /<\/?(?:rt|rp|rb|rtc|ruby)\b/gi

/** Characters that make a "<" the start of a tag. "1 < 2" and "<3" are text. */
const TAG_STARTS = new Set('/!?abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ')

type TextOptions = {
  /** Put before the line of a heading. */
  headingMark?: string
  /** Names of further elements whose content is left out. */
  leaveOut?: ReadonlySet<string>
}

/**
 * Returns the text of an HTML fragment as browsers render it: one line for each block, without
 * empty lines.
 */
export function htmlToText(html: string, { headingMark = '', leaveOut }: TextOptions = {}): string {
  const lines: string[] = []
  let line = ''
  let linePrefix = ''
  // Text without any tag is plain text, so its line breaks count.
  let keepsLines = !html.includes('<')

  const endLine = () => {
    if (line === '') return
    const needsCleaning = /[^\S ]| {2}|\p{Cc}/u.test(line)
    const cleaned = needsCleaning ? line.replace(/\s+/g, ' ').replace(/\p{Cc}/gu, '') : line
    const text = cleaned.trim()
    if (text !== '') lines.push(linePrefix + text)
    line = ''
  }
  const write = (part: string) => {
    const text = part.includes('&') ? decodeHTML(part) : part
    if (!keepsLines) {
      line += text
      return
    }
    for (const [index, part] of text.split('\n').entries()) {
      if (index > 0) endLine()
      line += part
    }
  }

  let textStart = 0
  for (let open = html.indexOf('<'); open >= 0; open = html.indexOf('<', open)) {
    if (!TAG_STARTS.has(html.charAt(open + 1))) {
      open++
      continue
    }
    if (open > textStart) write(html.slice(textStart, open))
    let end = html.indexOf('>', open)
    let tag = html.slice(open + 1, end)
    // Fast path: most tags are just such a name. A truncated text can end within a tag.
    if (end < 0 || !BLOCK_TAGS.has(tag)) {
      end = tagEnd(html, open)
      tag = tagName(html.slice(open + 1, end))
    }
    // A heading with a mark stays on one line.
    if (linePrefix !== '' && /^(?:br|\/?div)$/.test(tag)) line += ' '
    else if (BLOCK_TAGS.has(tag)) {
      endLine()
      linePrefix = headingMark !== '' && /^h[1-4]$/.test(tag) ? headingMark : ''
    } else if (tag === 'td' || tag === 'th') line += ' '
    if (tag === 'pre' || tag === '/pre') keepsLines = tag === 'pre'
    // XHTML allows self-closing tags.
    const isLeftOut =
      HIDDEN_ELEMENTS.has(tag) || leaveOut?.has(tag) || isFootnoteMark(html, tag, open, end)
    const isUnseen = isLeftOut && html.charAt(end - 1) !== '/'
    textStart = 1 + (isUnseen ? elementEnd(html, tag, end) : end)
    open = textStart
  }
  write(html.slice(textStart))
  endLine()
  return lines.join('\n')
}

/** "p" for "p" and 'P class="x"', "/p" for their end tags. */
const tagName = (tag: string) => /^\/?[^\s/]*/.exec(tag)![0].toLowerCase()

/** Whether a footnote number begins here. It would glue sentences together: "ended.¹ Then" */
function isFootnoteMark(html: string, tag: string, open: number, end: number): boolean {
  if (tag === 'a') return html.slice(open, end).includes('noteref')
  if (tag !== 'sup') return false
  const before = html.slice(Math.max(0, open - 300), open)
  return /^\s*<a\s/i.test(html.slice(end + 1, end + 30)) || /<a\s[^<>]*>\s*$/i.test(before)
}

/** Index of the ">" that closes the tag, or the end of the text. */
function tagEnd(html: string, open: number): number {
  if (html.startsWith('<!--', open)) {
    const end = html.indexOf('-->', open)
    return end < 0 ? html.length : end + 2
  }
  let from = open
  for (;;) {
    const end = html.indexOf('>', from)
    if (end < 0) return html.length
    // A ">" in a quoted value doesn't close the tag, unless the quote is never closed.
    const quote = openQuote(html.slice(from, end))
    const closing = quote === undefined ? -1 : html.indexOf(quote, end)
    if (closing < 0) return end
    from = closing + 1
  }
}

/** The quotation mark of a value that is still open at the end of these attributes. */
const openQuote = (attributes: string) =>
  attributes.includes('=')
    ? /=\s*(["'])/.exec(attributes.replace(/=\s*("[^"]*"|'[^']*')/g, ''))?.[1]
    : undefined

/** Index at which the element's end tag closes, or the end of the text. */
function elementEnd(html: string, name: string, from: number): number {
  if (FURIGANA_TAGS.includes(name)) {
    AFTER_READING.lastIndex = from
    return (AFTER_READING.exec(html)?.index ?? html.length) - 1
  }
  const endTag = new RegExp(`</${name}[^>]*`, 'gi')
  endTag.lastIndex = from
  return endTag.test(html) ? endTag.lastIndex : html.length
}
