import { type Cue, cueList } from './cue'
import { cueBlocks, decodeReferences, tidyText } from './cue-blocks'
import { mergeParenRuby } from './paren-ruby'
import { timeMs } from './timestamps'

/** The cues of an SRT text. A block that can't be read is left out. */
export function parseSrt(text: string): Cue[] {
  const lines = tidyText(text).replace(/^[^\S\n]+$/gm, '')
  const cues: Omit<Cue, 'index'>[] = []
  for (const block of cueBlocks(lines, { hasGaps: true })) {
    const [begin = null, end = null] = block.timing.split('-->').map(readTime)
    const shownLines = block.lines.flatMap(line => line.split(/<br *\/?>/i))
    const text = shownLines.map(withoutMarkup).filter(Boolean).join('\n')
    if (begin === null || end === null || text.trim() === '') continue
    cues.push({ begin, end, ...mergeParenRuby(text, []) })
  }
  return cueList(cues)
}

/** Reads "1:02:03,5" (500 ms) too. */
function readTime(text: string): number | null {
  const found = text.match(/(?<!\d)(\d{1,3}):(\d\d):(\d\d)(?:[,.](\d{1,3}))?/)
  return found && timeMs(found[1], found[2], found[3], Number((found[4] ?? '').padEnd(3, '0')))
}

// "{\an8}" places a line on the screen; players took it over from ASS.
const withoutMarkup = (line: string) =>
  decodeReferences(
    line.replace(/<\/?(?:i|b|u|s|font|span)(?![a-z\d])[^<>]*>/gi, '').replace(/\{\\[^{}]*\}/g, ''),
  )
