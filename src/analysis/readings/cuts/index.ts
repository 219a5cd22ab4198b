import type { Lexicon, Token } from '../../tokens'
import { ENDINGS } from './endings'
import { IN_KANA } from './in-kana'
import { JOINTS } from './joints'
import { KANSAI } from './kansai'
import { LEFT_OUT_PARTICLES } from './left-out-particles'
import { LONE_NOUN_RULES } from './lone-nouns'
import { MISCUT_RULES } from './miscuts'
import { OTHER_KINDS } from './other-kinds'
import { QUOTES } from './quotes'
import { createFinder } from './recut'
import { VERB_ENDINGS } from './verb-endings'

// IPADIC was made from newspapers. Where people speak, the tokenizer often cuts at the wrong joint.

const findRecut = createFinder([
  ...QUOTES,
  ...KANSAI,
  ...ENDINGS,
  ...OTHER_KINDS,
  ...VERB_ENDINGS,
  ...LEFT_OUT_PARTICLES,
  ...MISCUT_RULES,
  ...IN_KANA,
  ...LONE_NOUN_RULES,
  ...JOINTS,
])

export function spokenCuts(tokens: Token[], lexicon: Lexicon): Token[] {
  let output: Token[] | null = null
  for (let i = 0; i < tokens.length; ) {
    const recut = findRecut(tokens, i, lexicon)
    const words = recut?.to.filter(word => word !== null)
    if (recut && words?.length === recut.to.length) {
      output ??= tokens.slice(0, i)
      output.push(...words)
      i += recut.count
    } else {
      output?.push(tokens[i]!)
      i++
    }
  }
  return output ?? tokens
}
