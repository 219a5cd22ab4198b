import { writeFileSync } from 'node:fs'

/**
 * Writes a file that src/analysis/word-table.ts can search: the words in order, and a line for
 * each, so that a change shows as what it is.
 */
export function writeWords(file: string, words: Iterable<[word: string, value: unknown]>) {
  const sorted = [...words].sort(([a], [b]) => (a < b ? -1 : 1))
  const lines = sorted.map(([word, value]) => `${JSON.stringify(word)}:${JSON.stringify(value)}`)
  writeFileSync(file, `{"entries":{\n${lines.join(',\n')}\n}}\n`)
}
