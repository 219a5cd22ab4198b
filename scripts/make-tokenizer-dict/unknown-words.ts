import type { CharKind } from '../../src/analysis/tokenizer/dictionary'
import { read, textAt, type Word } from './ipadic'

// How words that the dictionary lacks are made up of characters.

/** No word begins with one of these. */
const NEVER_FIRST = 'ぁぃぅぇぉっゃゅょゎんァィゥェォッャュョヮン'
const HIGHEST_COST = 0x7fff

/**
 * Stand-ins for unknown words that begin with a letter of `NEVER_FIRST`, which cost so much that
 * any other cut is taken before: しゃがんで is no し and ゃがんで.
 */
export const makeUnlikely = (unknown: Word[][]): Word[][] =>
  unknown.map(words => words.map(word => ({ ...word, cost: HIGHEST_COST })))

/** In 雨やむまでここで待とう, むまでここ is no word: in hiragana the dictionary has most of what is said. */
export const avoidHiragana = (unknown: Word[]): Word[] =>
  unknown.map(word => (word.surface === 'HIRAGANA' ? { ...word, cost: word.cost + 3000 } : word))

/**
 * `unknown` holds the stand-ins for unknown words of each kind, and the unlikely ones behind them;
 * `firstWord` is the first one's place.
 */
export function readCharKinds(unknown: Word[][], firstWord: number) {
  const rules = read('unk_invoke')
  const unlikelyFrom = unknown.flat().length
  let rule = 0
  let nextWord = firstWord
  const kinds = unknown.map((words, id): CharKind => {
    const name = textAt(rules, rule + 6)
    const kind = {
      family: 1 << id,
      isSpace: name === 'SPACE',
      always: rules[rule] === 1,
      groups: rules[rule + 1] === 1,
      maxLength: rules.readInt32LE(rule + 2),
      firstWord: nextWord,
      wordCount: words.length,
      // Elsewhere all hiragana up to the next kanji would be one word: ぱみゅぱみゅの.
      ...(name === 'HIRAGANA' && { groups: false, maxLength: 6 }),
    }
    rule += 6 + name.length + 1
    nextWord += words.length
    return kind
  })

  const families = read('unk_compat')
  const charKinds: CharKind[] = []
  const charKind = Array.from(read('unk_char'), (id, char) => {
    // The package's files call all characters that IPADIC leaves out spaces. They are of its
    // first kind.
    const isLeftOut = kinds[id]!.isSpace && !' \t\v\n'.includes(String.fromCharCode(char))
    // IPADIC takes it for katakana, so that ウェブ・ブラウザ would be one unknown word.
    const isDot = char === '・'.charCodeAt(0)
    const kind = kinds[isLeftOut || isDot ? 0 : id]!
    const family = kind.family | (isDot ? 0 : families.readUInt32LE(4 * char))
    const isUnlikely = NEVER_FIRST.includes(String.fromCharCode(char))
    const firstWord = kind.firstWord + (isUnlikely ? unlikelyFrom : 0)
    const place = charKinds.findIndex(
      known => known.firstWord === firstWord && known.family === family,
    )
    if (place >= 0) return place
    const alone = isUnlikely ? { groups: false, maxLength: 1 } : {}
    return charKinds.push({ ...kind, family, firstWord, ...alone }) - 1
  })
  return { charKind, charKinds }
}
