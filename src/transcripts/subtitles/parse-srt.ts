import { type Cue, cueList } from './cue'
import { cueBlocks, decodeReferences, tidyText } from './cue-blocks'
import { mergeParenRuby } from './paren-ruby'
import { timeMs } from './timestamps'

/** Parses SRT. Skips blocks that can't be read. */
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

/** Also parses variants such as "1:02:03,5" (500 ms). */
function readTime(text: string): number | null {
  const found = text.match(/(?<!\d)(\d{1,3}):(\d\d):(\d\d)(?:[,.](\d{1,3}))?/)
  return found && timeMs(found[1], found[2], found[3], Number((found[4] ?? '').padEnd(3, '0')))
}

// Strips ASS tags such as "{\an8}", which place a line on the screen and which players also accept
// in SRT.
const withoutMarkup = (line: string) =>
  decodeReferences(
    line.replace(/<\/?(?:i|b|u|s|font|span)(?![a-z\d])[^<>]*>/gi, '').replace(/\{\\[^{}]*\}/g, ''),
  )
