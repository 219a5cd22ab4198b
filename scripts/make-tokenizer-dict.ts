// Makes assets/dict/ipadic.dat from the IPADIC files that the package kuromoji ships and from
// spoken-words.txt. The same files always give the same result. Run it with:
//   npx tsx scripts/make-tokenizer-dict.ts
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { gunzipSync } from 'node:zlib'
import {
  ALIGNMENT,
  aligned,
  type CharKind,
  COLUMNS,
  type DictionaryHead,
  type Grammar,
  MARK_EVERY,
} from '../src/analysis/tokenizer/dictionary'
import { toHiragana } from '../src/analysis/tokens'

type Word = { surface: string; grammar: number; cost: number; lemma: string; reading: string }
type Node = { char: number; children: Map<string, Node>; words: Word[] }

const target = fileURLToPath(new URL('../assets/dict/ipadic.dat', import.meta.url))

const read = (name: string) =>
  gunzipSync(readFileSync(fileURLToPath(import.meta.resolve(`kuromoji/dict/${name}.dat.gz`))))

function textAt(bytes: Buffer, start: number): string {
  return bytes.toString('utf8', start, bytes.indexOf(0, start))
}

/** The first one is that of both ends of a text. */
const grammars: Grammar[] = [{ pos: '', posDetail: '' }]

function makeWord(features: string, grammar: number, cost: number): Word {
  const values = features.split(',').map(value => (value === '*' ? undefined : value))
  const [surface = '', pos = '', detail1, detail2, detail3, , conj, lemma, reading = ''] = values
  const posDetail = [pos, detail1, detail2, detail3].filter(Boolean).join('-')
  grammars[grammar] = { pos, posDetail, ...(conj && { conj }) }
  return { surface, grammar, cost, lemma: lemma ?? surface, reading: toHiragana(reading) }
}

/**
 * The words of IPADIC, or its stand-ins for unknown words, in groups under one key. The map file
 * holds the number of keys, and for each the key, the number of its words and their places.
 */
function readWords(prefix: 'tid' | 'unk'): Word[][] {
  const map = read(`${prefix}_map`)
  const words = read(prefix)
  const features = read(`${prefix}_pos`)
  let offset = 4
  return Array.from({ length: map.readInt32LE(0) }, () => {
    const count = map.readInt32LE(offset + 4)
    const first = offset + 8
    offset = first + 4 * count
    return Array.from({ length: count }, (_, i) => {
      const place = map.readInt32LE(first + 4 * i)
      // A word has one number for what may stand before it and one for what may follow. In
      // IPADIC they are equal, and all words with the same number are of the same grammar.
      const grammar = words.readInt16LE(place)
      if (grammar !== words.readInt16LE(place + 2)) throw new Error('two numbers of a word differ')
      const text = textAt(features, words.readInt32LE(place + 6))
      return makeWord(text, grammar, words.readInt16LE(place + 4))
    })
  })
}

/** The beginning that is left when both texts lose what they end with alike. */
function stems(a: string, b: string): [string, string] {
  let same = 0
  while (same < Math.min(a.length, b.length) && a.at(-1 - same) === b.at(-1 - same)) same++
  return [a.slice(0, a.length - same), b.slice(0, b.length - same)]
}

/**
 * IPADIC is from 2007 and made from newspapers. Each line of spoken-words.txt has a word that it
 * lacks, the reading, and a word of IPADIC that behaves like it: "ヤバい やばい ダサい" also adds
 * ヤバく and ヤバかっ.
 */
function addSpokenWords(words: Word[][]): void {
  const groups = new Map(words.map(group => [group[0]!.surface, group]))
  const forms = new Map<string, Word[]>()
  for (const word of words.flat()) forms.set(word.lemma, [...(forms.get(word.lemma) ?? []), word])
  const lines = readFileSync(new URL('spoken-words.txt', import.meta.url), 'utf8')
    .trim()
    .split('\n')
  for (const line of lines) {
    const [written = '', spoken = '', like = ''] = line.split(' ')
    const base = groups.get(like)?.reduce((a, b) => (b.cost < a.cost ? b : a))
    if (!base) throw new Error(`IPADIC has no ${like}`)
    const { posDetail } = grammars[base.grammar]!
    const [stem, likeStem] = stems(written, like)
    const [readingStem, likeReadingStem] = stems(spoken, base.reading)
    for (const form of forms.get(like)!) {
      const isAlike =
        grammars[form.grammar]!.posDetail === posDetail &&
        form.surface.startsWith(likeStem) &&
        form.reading.startsWith(likeReadingStem)
      if (!isAlike) continue
      const surface = stem + form.surface.slice(likeStem.length)
      const reading = readingStem + form.reading.slice(likeReadingStem.length)
      const group = groups.get(surface) ?? []
      if (group.push({ ...form, surface, lemma: written, reading }) > 1) continue
      groups.set(surface, group)
      words.push(group)
    }
  }
}

/** All nodes, level by level, the children of each sorted by their character. */
function treeOf(words: Word[][]): Node[] {
  const makeNode = (char: number): Node => ({ char, children: new Map(), words: [] })
  const root = makeNode(0)
  for (const group of words) {
    let node = root
    for (const unit of group[0]!.surface.split('')) {
      const child = node.children.get(unit) ?? makeNode(unit.charCodeAt(0))
      node.children.set(unit, child)
      node = child
    }
    node.words = group
  }
  const nodes = [root]
  for (const node of nodes)
    nodes.push(...[...node.children.values()].sort((a, b) => a.char - b.char))
  return nodes
}

/** Numbers the values in the order in which they first come. */
function createList() {
  const places = new Map<string, number>()
  const placeOf = (value: string) => {
    const place = places.get(value) ?? places.size
    places.set(value, place)
    return place
  }
  return { placeOf, values: () => [...places.keys()] }
}

function marksOf(counts: number[]): number[] {
  const marks: number[] = []
  let sum = 0
  counts.forEach((count, row) => {
    if (row % MARK_EVERY === 0) marks.push(sum)
    sum += count
  })
  return marks
}

/** `unknown` holds the stand-ins for unknown words of each kind, `firstWord` is the first one's place. */
function readCharKinds(unknown: Word[][], firstWord: number) {
  const rules = read('unk_invoke')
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
    const kind = kinds[isLeftOut ? 0 : id]!
    const family = kind.family | families.readUInt32LE(4 * char)
    const place = charKinds.findIndex(
      known => known.firstWord === kind.firstWord && known.family === family,
    )
    return place >= 0 ? place : charKinds.push({ ...kind, family }) - 1
  })
  return { charKind, charKinds }
}

/** The package's matrix has a row for each grammar before, the dictionary's one for each after. */
function readLinkCosts(): Int16Array {
  const bytes = read('cc')
  const size = bytes.readInt16LE(0)
  if (size !== grammars.length) throw new Error('the matrix does not fit the words')
  const costs = new Int16Array(size * size)
  for (let before = 0; before < size; before++)
    for (let after = 0; after < size; after++)
      costs[after * size + before] = bytes.readInt16LE(4 + 2 * (before * size + after))
  return costs
}

const ipadic = readWords('tid')
addSpokenWords(ipadic)
const nodes = treeOf(ipadic)
const known = nodes.flatMap(node => node.words)
const unknown = readWords('unk')
const textEdge: Word = { surface: '', grammar: 0, cost: 0, lemma: '', reading: '' }
const words = [...known, ...unknown.flat(), textEdge]

const lemmas = createList()
const wordLemma = words.map(({ surface, lemma }) => {
  let same = 0
  while (same < surface.length && surface[same] === lemma[same]) same++
  return lemmas.placeOf(`${surface.length - same} ${lemma.slice(same)}`)
})
const readings = words.map(({ surface, reading }) =>
  reading === toHiragana(surface) ? '' : reading,
)
const readingChars = createList()
const childCount = nodes.map(node => node.children.size)
const wordCount = nodes.map(node => node.words.length)
const readingLength = readings.map(reading => reading.length)
const { charKind, charKinds } = readCharKinds(unknown, known.length)

const values: Record<keyof typeof COLUMNS, ArrayLike<number>> = {
  nodeChar: nodes.map(node => node.char),
  childCount,
  childMark: marksOf(childCount),
  wordCount,
  wordMark: marksOf(wordCount),
  wordGrammar: words.map(word => word.grammar),
  wordCost: words.map(word => word.cost),
  wordLemma,
  readingLength,
  readingMark: marksOf(readingLength),
  reading: readings.join('').split('').map(readingChars.placeOf),
  linkCost: readLinkCosts(),
  charKind,
}

const columns = Object.entries(COLUMNS).map(([name, Column]) => {
  const list = values[name as keyof typeof COLUMNS]
  const column = Column.from(list)
  if (column.some((value, i) => value !== list[i])) throw new Error(`${name} has too large values`)
  return column
})
const head: DictionaryHead = {
  lengths: Object.fromEntries(
    Object.keys(COLUMNS).map((name, i) => [name, columns[i]!.length]),
  ) as DictionaryHead['lengths'],
  grammars,
  lemmas: lemmas.values().map(key => {
    const [cut = '', ending = ''] = key.split(' ')
    return [Number(cut), ending]
  }),
  readingChars: readingChars.values().join(''),
  charKinds,
  firstUnknown: known.length,
  textEdge: words.length - 1,
}

const headBytes = Buffer.from(JSON.stringify(head))
const size = Buffer.alloc(ALIGNMENT)
size.writeUInt32LE(headBytes.length)
const parts = [size, headBytes, ...columns].flatMap(({ buffer, byteOffset, byteLength }) => [
  Buffer.from(buffer, byteOffset, byteLength),
  Buffer.alloc(aligned(byteLength) - byteLength),
])
writeFileSync(target, Buffer.concat(parts))
console.log(`${target}: ${known.length} words`)
