import { Tokenizer, type TokenizerCallbacks } from 'htmlparser2'

/** Elements that stand on lines of their own. */
const LINES = new Set(
  (
    'address article aside blockquote br center dd details dialog dir div dl dt fieldset ' +
    'figcaption figure footer form h1 h2 h3 h4 h5 h6 header hr li main menu nav ol option p ' +
    'pre section summary table tr ul'
  ).split(' '),
)

/** Elements whose content a browser doesn't draw, or only where it can't play them. */
const UNSEEN = new Set(
  'audio canvas iframe noscript object script style svg template textarea title video'.split(' '),
)

/** The text of an HTML fragment as a browser draws it: one line for each line, none empty. */
export function htmlToText(html: string): string {
  const text = /[<&]/.test(html) ? drawnText(html) : html
  const lines = text.split('\n').map(line => line.replace(/\s+/g, ' ').trim())
  return lines.filter(line => line !== '').join('\n')
}

const ignore = () => {}

const IGNORED = {
  onattribdata: ignore,
  onattribend: ignore,
  onattribentity: ignore,
  onattribname: ignore,
  oncdata: ignore,
  oncomment: ignore,
  ondeclaration: ignore,
  onend: ignore,
  onopentagend: ignore,
  onprocessinginstruction: ignore,
  onselfclosingtag: ignore,
}

/**
 * Reads the bare tokens, because the parser above them takes minutes for a text that opens a
 * hundred thousand elements and closes none.
 */
function drawnText(html: string): string {
  let text = ''
  let unseen: string | null = null
  // A text without any tag is not markup: the line breaks in it are its author's.
  let keepsLines = !html.includes('<')

  const write = (part: string) => {
    if (unseen === null) text += keepsLines ? part : part.replace(/[\n\r]/g, ' ')
  }
  const callbacks: TokenizerCallbacks = {
    ...IGNORED,
    ontext: (start, end) => write(html.slice(start, end)),
    ontextentity: codePoint => write(String.fromCodePoint(codePoint)),
    onopentagname(start, end) {
      const name = html.slice(start, end).toLowerCase()
      if (UNSEEN.has(name)) unseen ??= name
      if (LINES.has(name)) text += '\n'
      if (name === 'td' || name === 'th') text += ' '
      if (name === 'pre') keepsLines = true
    },
    onclosetag(start, end) {
      const name = html.slice(start, end).toLowerCase()
      if (name === unseen) unseen = null
      if (LINES.has(name)) text += '\n'
      if (name === 'pre') keepsLines = false
    },
  }
  const tokenizer = new Tokenizer({ decodeEntities: true }, callbacks)
  tokenizer.write(html)
  tokenizer.end()
  return text
}
