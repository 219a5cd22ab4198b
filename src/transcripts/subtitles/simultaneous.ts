import { type Cue, cueList } from './cue'

/**
 * Merges cues with the same times, because the player shows only one at a time. They come from two
 * people who speak at once, and from transcripts that split a line into two cues.
 */
export function joinSimultaneous(cues: readonly Cue[]): Cue[] {
  const groups: [Cue, ...Cue[]][] = []
  for (const cue of cues) {
    const group = groups.at(-1)
    if (group?.[0].begin === cue.begin && group[0].end === cue.end) group.push(cue)
    else groups.push([cue])
  }
  return cueList(groups.map(join))
}

function join(group: readonly [Cue, ...Cue[]]): Cue {
  const [first] = group
  if (group.length === 1) return first
  let at = 0
  const ruby = group.flatMap(cue => {
    const shift = at
    at += cue.text.length + 1
    return cue.ruby.map(one => ({ ...one, start: one.start + shift, end: one.end + shift }))
  })
  return { ...first, text: group.map(({ text }) => text).join('\n'), ruby, times: undefined }
}
