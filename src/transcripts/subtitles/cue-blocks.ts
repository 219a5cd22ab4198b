import { usualCharacters } from '@/core/usual-characters'

// What SRT and WebVTT have in common: cues with a line of times, set apart by empty lines.

export type CueBlock = {
  /** The line before that of the times: a number or a name. */
  label: string
  timing: string
  lines: string[]
}

/** The text of a file with one kind of line end. Some programs write CR CR LF. */
export const tidyText = (text: string): string =>
  usualCharacters(text).replace(
    /(\r+)(\n?)/g,
    (_, returns: string, feed) => feed || '\n'.repeat(returns.length),
  )

/**
 * Cuts a tidy text into its cues. Text outside of them is left out. A cue also ends where the next
 * one follows without an empty line. With `gapAfterTimes`, empty lines may stand between the times
 * and the text.
 */
export function cueBlocks(text: string, { gapAfterTimes = false } = {}): CueBlock[] {
  const blocks: CueBlock[] = []
  let open: CueBlock | null = null
  let label = ''
  for (const line of text.split('\n')) {
    if (line === '') {
      if (gapAfterTimes && open?.lines.length === 0) continue
      open = null
      label = ''
    } else if (open ? /^\s*\d.*-->/.test(line) : line.includes('-->')) {
      const isNumbered = /^\s*\d+(\s+ref:\d+)?\s*$/.test(open?.lines.at(-1) ?? '')
      if (isNumbered) label = open?.lines.pop() ?? ''
      open = { label, timing: line, lines: [] }
      blocks.push(open)
      label = ''
    } else if (open) open.lines.push(line)
    else label = line
  }
  return blocks
}

const NAMED_CHARACTERS = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', '\u00A0'],
  ['lrm', '\u200E'],
  ['rlm', '\u200F'],
])

/** "&lt;" and "&#39;" as the characters they stand for. */
export const decodeReferences = (text: string) =>
  text.replace(/&(#x?)?([\da-z]{1,8});/gi, (reference, number: string | undefined, name) => {
    if (!number) return NAMED_CHARACTERS.get(name) ?? reference
    const code = Number(number === '#' ? name : `0x${name}`)
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : reference
  })
