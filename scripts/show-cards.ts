// Prints what a Chinese reader is told at a tap on each word of some lines, and how many of them have
// no Chinese: npx tsx scripts/show-cards.ts lines.txt
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { toWordBlocks } from '../src/analysis/blocks'
import { fixReadings } from '../src/analysis/readings'
import { readDictionary } from '../src/analysis/tokenizer/dictionary'
import { createTokenizer } from '../src/analysis/tokenizer/tokenizer'
import { groupWords, mergeKatakanaWords } from '../src/analysis/words'
import { cardAt } from '../src/translate/dict/card'
import { buildIndex } from '../src/translate/dict/entries'

const read = (name: string) =>
  readFileSync(fileURLToPath(new URL(`../assets/dict/${name}`, import.meta.url)))
const readJson = (name: string) => JSON.parse(read(name).toString())

const { tokenize, lexicon } = createTokenizer(readDictionary(read('ipadic.dat')))
const entries = buildIndex(readJson('jmdict-lite.dat'))
const chinese = readJson('zh-gloss.dat').entries
const english = readJson('kata-en.dat').entries

let taps = 0
let without = 0
for (const line of readFileSync(process.argv[2]!, 'utf8').trim().split('\n')) {
  const tokens = fixReadings(tokenize(line), lexicon)
  const words = groupWords(tokens)
  const blocks = toWordBlocks(mergeKatakanaWords(words, english), [], null)
  const cards = blocks
    .filter(({ kind }) => kind !== 'punct')
    .map(block => {
      const gloss = cardAt({ tokens, words }, block, { entries, chinese })?.gloss ?? ''
      taps++
      if (gloss === '') without++
      return `${block.bottom ?? block.top}=${gloss.replaceAll('\u3000', '/')}`
    })
  console.log(`${line}\n  ${cards.join(' | ')}`)
}
console.log(`${taps} words, ${without} without Chinese`)
