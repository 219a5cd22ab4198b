// Makes whole-words.txt: common compounds that IPADIC lacks, so that 利用者 is one word with its own
// meaning, and not "use" and "person". They are EDICT's, as far as the word card has them in Chinese.
// make-tokenizer-dict.ts adds them to the tokenizer's dictionary. Run both with:
//   apt-get install -y edict
//   npx tsx scripts/make-whole-words.ts && npx tsx scripts/make-tokenizer-dict.ts
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { readDictionary } from '../src/analysis/tokenizer/dictionary'
import { createTokenizer } from '../src/analysis/tokenizer/tokenizer'
import { hasKanji, isTagged, type Token, toHiragana } from '../src/analysis/tokens'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const { tokenize, lexicon } = createTokenizer(
  readDictionary(readFileSync(at('../assets/dict/ipadic.dat'))),
)
const chinese: { entries: Record<string, string[]> } = JSON.parse(
  readFileSync(at('../assets/dict/zh-gloss.dat'), 'utf8'),
)
const inChinese = new Set(Object.keys(chinese.entries).map(key => key.split('|')[0]!))

/** Those of the last time, which the dictionary has meanwhile. */
const target = at('whole-words.txt')
const known = new Set(
  existsSync(target)
    ? readFileSync(target, 'utf8')
        .split('\n')
        .map(line => line.split(' ')[0]!)
    : [],
)

/** A word of the same kind, whose grammar the compound gets. */
const LIKE = { n: '運転手', 'adj-no': '運転手', 'adj-na': '不必要', vs: 'レイアウト' }

/** お and たち have cards of their own. */
const isPart = (token: Token, i: number) =>
  (token.pos === '名詞' || (i === 0 && token.pos === '接頭詞')) &&
  !['お', 'ご', 'たち', '達'].includes(token.surface) &&
  !isTagged(token, '名詞-数') &&
  !isTagged(token, '名詞-代名詞')

/** 固さ is a word of its own in the dictionaries, next to 固い. */
const isQuality = (word: string, spoken: string) =>
  word.endsWith('さ') &&
  hasKanji(word) &&
  lexicon(`${word.slice(0, -1)}い`).some(
    ({ pos, reading }) => pos === '形容詞' && reading === `${spoken.slice(0, -1)}い`,
  )

/** "利用者 [りようしゃ] /(n) user/end-user/consumer/(P)/" */
function compoundOf(line: string): string[] {
  const [, written = '', reading = written, pos = '', rest = ''] =
    /^(\S+) (?:\[(\S+)\] )?\/\(([a-z-]+)[^)]*\)(.*)/.exec(line) ?? []
  const word = rest.includes('(uk)') ? reading : written
  const like = LIKE[pos as keyof typeof LIKE]
  const spoken = toHiragana(reading)
  const row = `${word} ${spoken}`
  if (isQuality(word, spoken) && (known.has(word) || lexicon(word).length === 0))
    return [`${row} 番組`]
  if (!like || !rest.includes('/(P)/') || !inChinese.has(word) || /[0-9０-９]/.test(word)) return []
  const parts = tokenize(word)
  const isMissing =
    known.has(word) ||
    (lexicon(word).length === 0 && parts.length > 1 && parts.length <= 4 && parts.every(isPart))
  return isMissing ? [`${row} ${like}`] : []
}

const edict = new TextDecoder('euc-jp').decode(readFileSync('/usr/share/edict/edict'))
const rows = [...new Set(edict.split('\n').flatMap(compoundOf))].sort()
writeFileSync(target, `${rows.join('\n')}\n`)
console.log(`${rows.length} compounds`)
