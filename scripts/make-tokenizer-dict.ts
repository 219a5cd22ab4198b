// Makes assets/dict/ipadic.dat from the IPADIC files that the package kuromoji ships and from
// spoken-words.txt, whole-words.txt, names.txt, word-costs.txt and link-costs.txt. The same files
// always give the same result.
// Run it with:
//   npx tsx scripts/make-tokenizer-dict.ts
// New words may need a card: make-dictionary.ts and make-zh-gloss.ts come after it.
import { fileURLToPath } from 'node:url'
import {
  avoidHamlets,
  avoidOldVerbs,
  avoidRareForms,
  changeCosts,
  changeLinkCosts,
} from './make-tokenizer-dict/costs'
import { readLinkCosts, readWords } from './make-tokenizer-dict/ipadic'
import { addKanaNouns, addSpokenWords } from './make-tokenizer-dict/listed-words'
import { addHalvesInKana, addKanaEndings, addPrintedForms } from './make-tokenizer-dict/spellings'
import { addAbilities, addSlurredAdjectives, addSounds } from './make-tokenizer-dict/spoken-forms'
import { avoidHiragana } from './make-tokenizer-dict/unknown-words'
import { writeDictionary } from './make-tokenizer-dict/write'

const words = readWords('tid').map(avoidOldVerbs).map(avoidRareForms).map(avoidHamlets)
// Each sees what those above it have added.
addSpokenWords(words)
addKanaNouns(words)
addAbilities(words)
addSlurredAdjectives(words)
addSounds(words)
changeCosts(words)
addPrintedForms(words)
addKanaEndings(words)
addHalvesInKana(words)

const unknown = readWords('unk').map(avoidHiragana)
const linkCosts = readLinkCosts()
changeLinkCosts(linkCosts)

const target = fileURLToPath(new URL('../assets/dict/ipadic.dat', import.meta.url))
console.log(`${target}: ${writeDictionary(target, words, unknown, linkCosts)} words`)
