import { readVideoInfo, type VideoInfo } from './video-info'

/** Reads a video's data from its page. Returns null if the page has none. */
export const readWatchPage = (page: string): VideoInfo | null =>
  readVideoInfo(jsonAfter(page, /\bytInitialPlayerResponse\s*=\s*(?=\{)/))

/** Parses the JSON object that starts where the pattern ends, within a script. */
function jsonAfter(text: string, pattern: RegExp): unknown {
  const found = pattern.exec(text)
  if (!found) return undefined
  const start = found.index + found[0].length
  const marks = /"(?:[^"\\]+|\\.)*"|[{}]/g
  marks.lastIndex = start
  let depth = 0
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    if (mark[0] === '{') depth++
    if (mark[0] === '}') depth--
    if (depth === 0) return JSON.parse(text.slice(start, marks.lastIndex))
  }
  return undefined
}
