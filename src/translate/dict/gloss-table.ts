import type { GlossTable } from './words'

const NEXT = '],\n"'

/**
 * The Chinese of 100,000 words. As objects they take six times the memory and a moment in which the
 * app stands still. So they stay the text of their file, whose words are in order.
 */
export function glossTable(json: string): GlossTable {
  const first = json.indexOf('{\n') + 2
  const end = json.lastIndexOf(']') + 1
  return {
    get(word) {
      let [from, to] = [first, end]
      while (from < to) {
        const start = Math.max(from, json.lastIndexOf(NEXT, (from + to) >> 1) + 3)
        const next = json.indexOf(NEXT, start) + 3
        const entryEnd = next < start ? end : next - 2
        const wordEnd = json.indexOf('":', start)
        const found = json.slice(start + 1, wordEnd)
        if (found === word) return JSON.parse(json.slice(wordEnd + 2, entryEnd))
        if (word < found) to = start
        else from = entryEnd + 2
      }
      return undefined
    },
  }
}
