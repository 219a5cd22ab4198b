import { readFileSync } from 'node:fs'
import { toWordBlocks, type WordBlock } from '../../src/analysis/blocks'
import type { Token } from '../../src/analysis/tokens'
import { wordTable } from '../../src/analysis/word-table'
import { groupWords, mergeKatakanaWords, type Word } from '../../src/analysis/words'
import { buildIndex } from '../../src/translate/dict/entries'

const readJson = (name: string) => JSON.parse(readFileSync(`assets/dict/${name}`, 'utf8'))

export const CHINESE_FILE = 'assets/dict/zh-gloss.dat'
export const DICTIONARIES = {
  entries: buildIndex(readJson('jmdict-lite.dat')),
  chinese: wordTable<string[]>(readFileSync(CHINESE_FILE)),
}
const english = readJson('kata-en.dat').entries

/** Returns the words and blocks of a line that can be tapped. */
export function findTappable(tokens: readonly Token[]): { words: Word[]; blocks: WordBlock[] } {
  const words = groupWords(tokens)
  const blocks = toWordBlocks(mergeKatakanaWords(words, english), [], null)
  return { words, blocks: blocks.filter(({ kind }) => kind !== 'punct') }
}
