// Prints the Chinese card of each word in some lines, and how many words have no Chinese. A line
// can have its translation after a tab:
//   npx tsx scripts/show-cards.ts lines.txt
import { readFileSync } from 'node:fs'
import { cardsOf } from './japanese/cards'

let wordCount = 0
let withoutChinese = 0
for (const line of readFileSync(process.argv[2]!, 'utf8').trim().split('\n')) {
  const [text, translation] = line.split('\t')
  const cards = cardsOf(text!, { translation })
  wordCount += cards.length
  withoutChinese += cards.filter(({ gloss }) => gloss === '').length
  const shown = cards.map(({ word, gloss }) => `${word}=${gloss.replaceAll('\u3000', '/')}`)
  console.log(`${line}\n  ${shown.join(' | ')}`)
}
console.log(`${wordCount} words, ${withoutChinese} without Chinese`)
