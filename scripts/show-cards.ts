// Prints what a Chinese reader is told at a tap on each word of some lines, each with its translation
// behind a tab if there is one, and how many of them have no Chinese:
// npx tsx scripts/show-cards.ts lines.txt
import { readFileSync } from 'node:fs'
import { cardsOf } from './japanese/cards'

let taps = 0
let without = 0
for (const line of readFileSync(process.argv[2]!, 'utf8').trim().split('\n')) {
  const [text, translation] = line.split('\t')
  const cards = cardsOf(text!, { translation })
  taps += cards.length
  without += cards.filter(({ gloss }) => gloss === '').length
  const shown = cards.map(({ word, gloss }) => `${word}=${gloss.replaceAll('\u3000', '/')}`)
  console.log(`${line}\n  ${shown.join(' | ')}`)
}
console.log(`${taps} words, ${without} without Chinese`)
