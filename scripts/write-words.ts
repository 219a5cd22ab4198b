import { writeFileSync } from 'node:fs'

/**
 * Writes a file for src/analysis/word-table.ts: sorted, with one line per word for readable diffs.
 */
export function writeWords(file: string, words: Iterable<[word: string, value: unknown]>) {
  const sorted = [...words].sort(([a], [b]) => (a < b ? -1 : 1))
  const lines = sorted.map(([word, value]) => `${JSON.stringify(word)}:${JSON.stringify(value)}`)
  writeFileSync(file, `{"entries":{\n${lines.join(',\n')}\n}}\n`)
}
