import { readVideoInfo, type VideoInfo } from './video-info'

/** Reads a video's data from its page. Returns null if the page has none. */
export const readWatchPage = (page: string): VideoInfo | null =>
  readVideoInfo(jsonAfter(page, /\bytInitialPlayerResponse\s*=\s*(?=\{)/))

/** Parses the JSON object that starts where the pattern ends, within a script. */
function jsonAfter(text: string, pattern: RegExp): unknown {
  const found = pattern.exec(text)
  if (!found) return undefined
  const start = found.index + found[0].length
  const tokens = /"(?:[^"\\]+|\\.)*"|[{}]/g
  tokens.lastIndex = start
  let depth = 0
  for (let token = tokens.exec(text); token; token = tokens.exec(text)) {
    if (token[0] === '{') depth++
    if (token[0] === '}') depth--
    if (depth === 0) return JSON.parse(text.slice(start, tokens.lastIndex))
  }
  return undefined
}
