// What SRT and WebVTT have in common: cues with a line of times, set apart by empty lines.

export type CueBlock = {
  /** The line before that of the times: a number or a name. */
  label: string
  timing: string
  lines: string[]
}

// Some programs write CR CR LF for one line end.
export const unifyLineEnds = (text: string): string =>
  text.replace(/(\r+)(\n?)/g, (_, returns: string, feed) => feed || '\n'.repeat(returns.length))

/**
 * Cuts a text with unified line ends into its cues. Text outside of them is left out. A cue also
 * ends where the next one follows without an empty line. With `gapAfterTimes`, empty lines may
 * stand between the times and the text.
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
