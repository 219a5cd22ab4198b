import { TextDecoder } from '@exodus/bytes/encoding-browser.js'

/** Encodings by Windows code page. */
const CODE_PAGES: Readonly<Record<string, string>> = {
  874: 'windows-874',
  932: 'shift_jis',
  936: 'gbk',
  949: 'euc-kr',
  950: 'big5',
  1250: 'windows-1250',
  1251: 'windows-1251',
  1253: 'windows-1253',
  1254: 'windows-1254',
  1256: 'windows-1256',
  65001: 'utf-8',
}

/** Control words of groups that contain no document text. */
const NO_TEXT = new Set(
  (
    'fonttbl colortbl stylesheet info pict object header footer footnote generator themedata ' +
    'colorschememapping latentstyles datastore listtable listoverridetable rsidtbl xmlnstbl ' +
    'fldinst filetbl revtbl'
  ).split(' '),
)

const CONTROL_WORD_TEXT: Readonly<Record<string, string>> = {
  par: '\n\n',
  sect: '\n\n',
  page: '\n\n',
  line: '\n',
  tab: ' ',
}

// Matches a hexadecimal byte, a control word with its number, a control symbol, a brace or text.
const TOKEN = /\\'([\s\S]{0,2})|\\([a-zA-Z]+)(-?\d+)? ?|\\([\s\S])|[{}]|[^\\{}\r\n]+/g

/** Extracts the text of an RTF document, given as one character per byte. */
export function rtfToText(rtf: string): string {
  const codePage = CODE_PAGES[/\\ansicpg(\d+)/.exec(rtf)?.[1] ?? ''] ?? 'windows-1252'
  const decoder = new TextDecoder(codePage)
  const groups: { isSkipped: boolean; fallbackLength: number }[] = []
  let isSkipped = false
  // \uc: how many characters follow a Unicode character as a fallback for older readers.
  let fallbackLength = 1
  let fallbackLeft = 0
  // Collects bytes, because two can make one character.
  let bytes: number[] = []
  let text = ''

  const write = (part: string) => {
    if (bytes.length > 0) text += decoder.decode(Uint8Array.from(bytes))
    bytes = []
    text += part
  }

  const skipFallback = (length: number) => {
    const skipped = Math.min(fallbackLeft, length)
    fallbackLeft -= skipped
    return skipped
  }
  const readWord = (word: string, number: number) => {
    if (NO_TEXT.has(word)) isSkipped = true
    else if (word === 'uc') fallbackLength = Math.max(0, number || 0)
    else if (isSkipped) return
    else if (word === 'u' && !Number.isNaN(number)) {
      write(String.fromCharCode(number))
      fallbackLeft = fallbackLength
    } else if (CONTROL_WORD_TEXT[word]) write(CONTROL_WORD_TEXT[word])
  }
  const readSymbol = (symbol: string) => {
    if (isSkipped) return
    if (/[\r\n]/.test(symbol)) write('\n\n')
    else if (/[\\{}]/.test(symbol)) write(symbol)
    else if (symbol === '~') write(' ')
  }

  for (const match of rtf.matchAll(TOKEN)) {
    const [token, hex, word, number, symbol] = match
    // By the RTF specification, a brace ends the fallback.
    if (/^[{}]/.test(token)) fallbackLeft = 0
    if (token === '{') {
      write('')
      groups.push({ isSkipped, fallbackLength })
      // \* marks a group that readers may ignore.
      if (rtf.startsWith('\\*', match.index + 1)) isSkipped = true
    } else if (token === '}') {
      write('')
      const group = groups.pop()
      isSkipped = group?.isSkipped ?? false
      fallbackLength = group?.fallbackLength ?? 1
    } else if (hex !== undefined) {
      const byte = Number(`0x${hex}`)
      if (skipFallback(1) === 0 && !isSkipped && byte >= 0) bytes.push(byte)
    } else if (word !== undefined) readWord(word, Number(number))
    else if (symbol !== undefined) readSymbol(symbol)
    else if (!isSkipped) write(token.slice(skipFallback(token.length)))
  }
  write('')
  return text
}
