import type { CueRuby } from './cue'

// Many subtitles give the reading of a word in parentheses behind it: "漢字（かんじ）".

export type RubyText = { text: string; ruby: CueRuby[] }

// The look-behind keeps a long text without parentheses from being tried at each character.
const INLINE_READING = /(?<![\u4E00-\u9FFF々])([\u4E00-\u9FFF々]+)[(（]([ぁ-ゖァ-ヺー]+)[)）]/g

/** Takes the inline readings out of a text and adds them to those already known for it. */
export function mergeParenRuby(text: string, known: readonly CueRuby[]): RubyText {
  const found: CueRuby[] = []
  const removed: { at: number; length: number }[] = []
  let removedLength = 0
  const bare = text.replace(INLINE_READING, (whole, base: string, reading: string, at: number) => {
    const start = at - removedLength
    found.push({ start, end: start + base.length, reading })
    const length = whole.length - base.length
    removed.push({ at: at + base.length, length })
    removedLength += length
    return base
  })
  const moved = (offset: number) =>
    removed.reduce(
      (place, { at, length }) => place - Math.min(length, Math.max(0, offset - at)),
      offset,
    )
  const ruby = known
    .map(({ start, end, reading }) => ({ start: moved(start), end: moved(end), reading }))
    .concat(found)
    .filter(({ start, end }) => start < end)
  return { text: bare, ruby: ruby.sort((a, b) => a.start - b.start) }
}
