// Compares the readings that learners see with those that people typed for the same sentences, in
// the corpus of the input method Anthy:
//   apt-get source --download-only anthy   (with a deb-src line in the sources)
//   tar xf anthy_*.orig.tar.gz
//   npx tsx scripts/compare-readings.ts anthy-*/corpus/corpus.[135].txt
import { readFileSync } from 'node:fs'
import { tokenize, tokensOf } from '../src/analysis/tokenizer/testing'
import { type Token, toHiragana } from '../src/analysis/tokens'

/** Reads a sentence in kana and as written, split into phrases: "|あとは|ほんとうに| |後は|本当に|". */
function readSentence(line: string) {
  const [, kana = '', written = ''] = /^\|(.+)\| \|(.+)\|$/.exec(line) ?? []
  return { kana: kana.replaceAll('|', ''), written: written.replaceAll('|', '') }
}

const readingOf = (tokens: Token[]) =>
  tokens.map(({ reading, surface }) => reading || toHiragana(surface)).join('')

const sentences = process.argv
  .slice(2)
  .flatMap(path => readFileSync(path, 'utf8').split('\n'))
  .map(readSentence)
  .filter(({ kana, written }) => /[一-龥]/.test(written) && /^[ぁ-ゖー、。]+$/.test(kana))

const counts = { 'right in the dictionary': 0, 'right when corrected': 0, 'made worse': 0 }
for (const { kana, written } of sentences) {
  const tokens = tokenize(written)
  const corrected = tokensOf(written)
  const wasRight = readingOf(tokens) === kana
  const isRight = readingOf(corrected) === kana
  if (wasRight) counts['right in the dictionary']++
  if (isRight) counts['right when corrected']++
  if (wasRight && !isRight) counts['made worse']++
  if (isRight) continue
  const read = corrected.map(({ surface, reading }) => `${surface}${reading && `(${reading})`}`)
  console.log(wasRight ? 'worse' : 'wrong', kana, read.join(' '))
}
console.log(`${sentences.length} sentences`, counts)
