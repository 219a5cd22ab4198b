import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { toWordBlocks } from '../../src/analysis/blocks'
import { readReviewedLines } from '../../src/analysis/reviewed-lines/reviewed-lines'
import { tokensOf } from '../../src/analysis/tokenizer/testing'
import { groupWords, mergeKatakanaWords } from '../../src/analysis/words'
import { cardAt } from '../../src/translate/dict/card'
import { buildIndex } from '../../src/translate/dict/entries'
import { glossTable } from '../../src/translate/dict/gloss-table'
import type { Figure } from './figure'

const readJson = (name: string) => JSON.parse(readFileSync(`assets/dict/${name}`, 'utf8'))

const entries = buildIndex(readJson('jmdict-lite.dat'))
const CHINESE = 'assets/dict/zh-gloss.dat'
const current = glossTable(readFileSync(CHINESE, 'utf8'))
const english = readJson('kata-en.dat').entries

type Known = { chinese?: typeof current; translation?: string }

/** What a Chinese reader is told at a tap on each word of a line. */
export function cardsOf(
  line: string,
  { chinese = current, translation }: Known = {},
): { word: string; gloss: string }[] {
  const tokens = tokensOf(line)
  const words = groupWords(tokens)
  return toWordBlocks(mergeKatakanaWords(words, english), [], null)
    .filter(({ kind }) => kind !== 'punct')
    .map(block => ({
      word: block.bottom ?? block.top,
      gloss:
        cardAt({ tokens, words, chinese: translation }, block, { entries, chinese })?.gloss ?? '',
    }))
}

export function cards(): Figure {
  const all = readReviewedLines().flatMap(({ text }) => cardsOf(text))
  const without = all.filter(({ gloss }) => gloss === '')
  return {
    name: 'taps on a word that are answered in Chinese',
    right: all.length - without.length,
    of: all.length,
    wrong: [...new Set(without.map(({ word }) => word))],
  }
}

/** What the reviewed lines say otherwise since the last commit, for a change of the Chinese dictionary. */
export function changedCards(): string[] {
  const options = { encoding: 'utf8', maxBuffer: 2 ** 28 } as const
  const committed = glossTable(execFileSync('git', ['show', `HEAD:${CHINESE}`], options))
  return readReviewedLines().flatMap(({ text }) => {
    const before = cardsOf(text, { chinese: committed })
    return cardsOf(text).flatMap(({ word, gloss }, i) =>
      gloss === before[i]!.gloss ? [] : [`${word}: ${before[i]!.gloss} → ${gloss}   ${text}`],
    )
  })
}
