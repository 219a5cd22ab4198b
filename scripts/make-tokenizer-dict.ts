// Makes assets/dict/ipadic.dat from the IPADIC files that the package kuromoji ships and from
// spoken-words.txt, whole-words.txt, names.txt, word-costs.txt and link-costs.txt. The same files
// always give the same result.
// Run it with:
//   npx tsx scripts/make-tokenizer-dict.ts
// New words may need a card: make-dictionary.ts and make-zh-gloss.ts come after it.
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { gunzipSync } from 'node:zlib'
import { PRINTED_FORMS } from '../src/analysis/printed-forms'
import {
  ALIGNMENT,
  aligned,
  type CharKind,
  COLUMNS,
  type DictionaryHead,
  type Grammar,
  MARK_EVERY,
} from '../src/analysis/tokenizer/dictionary'
import { hasKanji, toHiragana } from '../src/analysis/tokens'
import { readWords as readGlosses } from './make-zh-gloss/read-list'
import { potentialOf } from './potential'
import { readRows } from './rows'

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

function cheapest(words: Word[] | undefined, surface: string): Word {
  if (!words?.length) throw new Error(`IPADIC has no ${surface}`)
  return words.reduce((a, b) => (b.cost < a.cost ? b : a))
}

function costOf(text: string): number {
  if (!/^-?\d+$/.test(text)) throw new Error(`"${text}" is no cost`)
  return Number(text)
}

function formsByLemma(words: Word[][]): Map<string, Word[]> {
  const forms = new Map<string, Word[]>()
  for (const word of words.flat()) forms.set(word.lemma, [...(forms.get(word.lemma) ?? []), word])
  return forms
}

const groupsBySurface = (words: Word[][]) => new Map(words.map(group => [group[0]!.surface, group]))

/** Adds words to those that are written alike. */
function createAdder(words: Word[][], groups = groupsBySurface(words)) {
  return (word: Word) => {
    const group = groups.get(word.surface) ?? []
    if (group.push(word) > 1) return
    groups.set(word.surface, group)
    words.push(group)
  }
}

/**
 * IPADIC is from 2007 and made from newspapers, where some words are more usual than in talk and
 * others less. Each line of word-costs.txt has a word, its part of speech and what is added to its
 * cost. "さがす… 動詞-自立 -1500" holds for さがし and さがそ as well.
 */
function changeCosts(words: Word[][]): void {
  const groups = groupsBySurface(words)
  const forms = formsByLemma(words)
  readRows('word-costs.txt', row => {
    const [surface = '', posDetail = '', change = ''] = row.split(' ')
    const group = surface.endsWith('…')
      ? (forms.get(surface.slice(0, -1)) ?? [])
      : (groups.get(surface) ?? [])
    const meant = group.filter(({ grammar }) => grammars[grammar]!.posDetail === posDetail)
    if (meant.length === 0) throw new Error(`IPADIC has no ${surface} ${posDetail}`)
    for (const word of meant) word.cost += costOf(change)
  })
}

/**
 * Each line of spoken-words.txt has a word that IPADIC lacks, the reading, and a word of IPADIC
 * that behaves like it: "ヤバい やばい ダサい" also adds ヤバく and ヤバかっ. With a dictionary form and a
 * part of speech at the end, the line adds that form alone: "くださり くださり おっしゃり くださる 動詞".
 */
function addSpokenWords(words: Word[][]): void {
  const groups = groupsBySurface(words)
  const add = createAdder(words, groups)
  const forms = formsByLemma(words)
  const addRow = (row: string) => {
    const [written = '', spoken = '', like = '', lemma, pos = ''] = row.split(' ')
    const alike = groups
      .get(like)
      ?.filter(word => grammars[word.grammar]!.posDetail.startsWith(pos))
    const base = cheapest(alike, like)
    if (lemma) {
      const forms = alike!.filter(word => word.lemma === base.lemma)
      for (const form of forms) add({ ...form, surface: written, lemma, reading: spoken })
      return
    }
    const { posDetail } = grammars[base.grammar]!
    const [stem, likeStem] = stems(written, like)
    const [readingStem, likeReadingStem] = stems(spoken, base.reading)
    const meant = (forms.get(like) ?? []).filter(
      form =>
        grammars[form.grammar]!.posDetail === posDetail &&
        form.surface.startsWith(likeStem) &&
        form.reading.startsWith(likeReadingStem),
    )
    if (meant.length === 0) throw new Error(`${like} is no dictionary form`)
    for (const form of meant) {
      const surface = stem + form.surface.slice(likeStem.length)
      const reading = readingStem + form.reading.slice(likeReadingStem.length)
      add({ ...form, surface, lemma: written, reading })
    }
  }
  for (const list of ['spoken-words.txt', 'whole-words.txt', 'names.txt']) readRows(list, addRow)
}

/** In kana these mostly are something else: いいんかい, くれない, and 食べたからか. */
const OTHERWISE_IN_KANA =
  'いいんかい かいいん ていいん ていへん せいなん なんかい なんてん あいたい かいたい かいてん しんじゃ かんじゃ もうじゃ ' +
  'だいじゃ もうじゅう きょうはく たいちゅう いいわたし もうがっこう そうかいや そうあたり ちょうしん ちょうかい きょうかい ' +
  'きょうほん いったりきたり あがったり つきはじめ まにあわせ ほしいまま おいそがしい くれない たからか あきない しにたい ' +
  'まじない いましめ かたより てはじめ てなおし でどころ なのはな なばかり やまのて ひとのみ いしかい ままとも きりかえ ' +
  'ふりかえ うえかえ もうてん てきれい ちゅうこ てんねん てんもん けんじゃ じゃけん こうへん ておくれ なんだい ぞうさん ' +
  'みてくれ しょうに たいとく ようさん まんがか かいせん はきもの しょもう'

/** いっかい is 一回 rather than 一介, and さんさい 三歳 rather than 山菜. */
const COUNTED = /^(?:いち|いっ|さん|じゅう|ろく|ろっ|はち|はっ|ひゃく|ひゃっ|せん)..?$/

/**
 * はみがきこ and とりはだ: IPADIC has few usual nouns as one writes them in haste, or for children. The
 * shorter a word is, the more easily something else sounds like it.
 */
function addKanaNouns(words: Word[][]): void {
  const groups = groupsBySurface(words)
  const add = createAdder(words, groups)
  const { cost } = cheapest(groups.get('りんご'), 'りんご')
  const others = new Set(OTHERWISE_IN_KANA.split(' '))
  for (const list of ['common-words.txt', 'words.txt'])
    readRows(`make-zh-gloss/${list}`, row => {
      const [surface = ''] = row.split(/[ |：]/)
      const noun = (groups.get(surface) ?? []).find(({ grammar }) =>
        /^名詞-(?:一般|サ変接続|形容動詞語幹|副詞可能)$/.test(grammars[grammar]!.posDetail),
      )
      const { reading = '' } = noun ?? {}
      const isMeant =
        /^[ぁ-ゖー]{4,}$/.test(reading) &&
        hasKanji(surface) &&
        !COUNTED.test(reading) &&
        // 楽しさ and 店内: たのしさ, してんない
        !/(?:さ|ない)$/.test(reading)
      if (isMeant && !groups.has(reading) && !others.has(reading))
        add({
          ...noun!,
          surface: reading,
          lemma: surface,
          cost: cost + (reading.length === 4 ? 1000 : 0),
        })
    })
}

/** 目指せる and 変われる: IPADIC has 読める, but not what one is able to do with every verb. */
function addAbilities(words: Word[][]): void {
  const known = new Set(words.map(group => group[0]!.surface))
  const isOf = (kind: string) => (word: Word) => grammars[word.grammar]!.conj === kind
  const negated = new Set(
    words
      .flat()
      .filter(isOf('未然形'))
      .map(({ surface }) => surface),
  )
  const forms = formsByLemma(words)
  const add = createAdder(words)
  const model = '取り付ける'
  for (const [verb, ofVerb] of forms) {
    const able = potentialOf(verb, ['v5'])
    const base = ofVerb.find(
      ({ surface, grammar }) => surface === verb && grammars[grammar]!.posDetail === '動詞-自立',
    )
    // 変わら of 変わる, but 食べ of 食べる
    const isConsonantVerb = ofVerb.some(
      word => isOf('未然形')(word) && word.surface.length === verb.length,
    )
    // 怒らせる and 刺される are forms of 怒る and 刺す, not of 怒らす and 刺さる.
    const isOfOther = negated.has(verb.slice(0, -1))
    const isShort = !hasKanji(verb) && verb.length < 3
    if (!able || !base || !isConsonantVerb || isOfOther || isShort || known.has(able)) continue
    const reading = potentialOf(base.reading, ['v5'])!
    for (const form of forms.get(model)!) {
      const like = (word: string) => word.slice(0, -1) + form.surface.slice(model.length - 1)
      const surface = like(able)
      // 黙れ by itself is an order.
      const cost = base.cost + (surface.length < able.length ? 2000 : 0)
      add({ ...form, surface, lemma: able, reading: like(reading), cost })
    }
  }
}

const SLURRED_KANA =
  'やばい すごい うまい ひどい うるさい でかい でっかい くさい だるい かったるい えらい つらい しつこい ださい うざい ' +
  'きもい もったいない しょうがない しょうもない つまらない つまんない くだらない すまない とんでもない だらしない ' +
  'はんぱない めんどくさい みっともない おっかない しゃーない しゃあない ありがたい めでたい しょっぱい しぶとい ずるい ぬるい きつい ' +
  'あったかい すっぱい しょぼい ちょろい とろい のろい'
const SLURRED_KANJI =
  '痛い 高い 早い 速い 怖い 強い 遅い 長い 甘い 辛い 臭い 暑い 熱い 寒い 悪い 古い 眠い 旨い 上手い 汚い 危ない 細かい 面白い ' +
  '狭い 太い 冷たい 苦い 偉い 凄い 酷い 情けない 面倒くさい 短い 近い 若い 深い 少ない 弱い 眠たい 重たい 切ない'
/** くれえ is no form of 暗い. */
const SLURRED_IN_KANJI_ONLY =
  '渋い 浅い 暗い 固い 硬い 重い 黒い 白い 赤い 青い 細い 広い 遠い 濃い 丸い'

const SOUNDS = [
  ['あかがさざただなはばぱまらわや', 'えけげせぜてでねへべぺめれええ'],
  ['おこごそぞとどのほぼもろよ', 'えけげせぜてでねへべめれえ'],
  ['うくぐすずつづぬふぶむるゆ', 'いきぎしじちぢにひびみりい'],
] as const

/** あい and おい become ええ, うい becomes いい: たかい, たけえ. This is the sound before the last. */
function slur(reading: string): string {
  const before = reading.at(-2)!
  const [from, to] = SOUNDS.find(([kana]) => kana.includes(before)) ?? []
  if (!from) throw new Error(`${reading} is not slurred`)
  return reading.slice(0, -2) + to![from.indexOf(before)]
}

/** やべえ, 痛え and さみい, also written with ぇ and ー. They are forms of やばい, 痛い and 寒い. */
function addSlurredAdjectives(words: Word[][]): void {
  const groups = new Map(words.map(group => [group[0]!.surface, group]))
  const usual = groups.get('つまんない')![0]!
  const add = (surface: string, lemma: string, reading: string) => {
    const word = { ...usual, surface, lemma, reading }
    const group = groups.get(surface)
    if (group) group.push(word)
    else groups.set(surface, words[words.push([word]) - 1]!)
  }
  for (const lemma of SLURRED_IN_KANJI_ONLY.split(' '))
    for (const end of 'えぇ') {
      const { reading } = cheapest(groups.get(lemma), lemma)
      add(lemma.slice(0, -1) + end, lemma, slur(reading) + end)
    }
  for (const lemma of `${SLURRED_KANA} ${SLURRED_KANJI}`.split(' ')) {
    const { reading } = cheapest(groups.get(lemma), lemma)
    const slurred = slur(reading)
    // 冷てえ, but 高え
    const written = /[ぁ-ん]い$/.test(lemma)
      ? lemma.slice(0, -2) + slurred.at(-1)
      : lemma.slice(0, -1)
    const isE = /[えけげせぜてでねへべぺめれ]$/.test(slurred)
    // あぶね
    if (/..[ねせ]$/.test(slurred)) add(slurred, lemma, slurred)
    for (const end of isE ? 'えぇー' : 'いぃー') {
      add(slurred + end, lemma, slurred + end)
      if (lemma !== reading && isE && end !== 'ー') add(written + end, lemma, slurred + end)
    }
  }
}

/** ばたばた, さらっと, すとんと, にやりと, どっさり. */
const SOUND =
  /^(?:(..|.[ゃゅょ].|..[ゃゅょ])\1|.(.).\2|[ぁ-ゖー]+(?:っと?|んと|りと)|[ぁ-ゖ]+[っん][ぁ-ゖ]り)$/

const toKatakana = (text: string) =>
  text.replace(/[ぁ-ゖ]/g, kana => String.fromCharCode(kana.charCodeAt(0) + 0x60))

/** がたっと is also written ガタッと and ガタっと, and ばたばた バタバタ. */
function spellingsOf(sound: string): string[] {
  const [, stem = '', end = ''] = /^(.+?)(っと?|と|)$/.exec(sound)!
  return [sound, toKatakana(stem) + end, toKatakana(stem + end).replace(/ト$/, 'と')]
}

/** Sounds as people write them, and がたっ, ばたん and ごとり, which stand before って or 、. */
function addSounds(words: Word[][]): void {
  const known = new Set(words.map(group => group[0]!.surface))
  for (const group of [...words]) {
    const sound = group.find(({ grammar }) => grammars[grammar]!.pos === '副詞')
    if (!sound || sound.surface !== sound.lemma || !SOUND.test(sound.surface)) continue
    const add = (surface: string, cost: number) => {
      if (known.has(surface)) return
      known.add(surface)
      const reading = toHiragana(surface)
      words.push([{ ...sound, surface, reading, cost: sound.cost + cost }])
    }
    for (const surface of spellingsOf(sound.surface)) add(surface, -1500)
    // ぺらっぺら and ぱっさぱさ
    const [, half = '', first = '', rest = ''] =
      /^((.[ゃゅょ]?)(.[ゃゅょ]?))\1$/.exec(sound.surface) ?? []
    const stressed = half && [`${half}っ${half}`, `${first}っ${rest}${half}`].flatMap(spellingsOf)
    for (const surface of stressed) add(surface, -1500)
    const [, short = ''] = /^(..+[っんり])と$/.exec(sound.surface) ?? []
    // くるって言ってた is about coming.
    const isWord = known.has(short.replace(/っ$/, ''))
    if (short) for (const surface of spellingsOf(short).slice(isWord ? 1 : 0)) add(surface, 0)
  }
}

/** Signs as many families write themselves, each before the one that the dictionary has. */
const NAME_FORMS = new Map([
  ['髙', '高'],
  ['﨑', '崎'],
  ['𠮷', '吉'],
  ['濵', '濱'],
  ['德', '徳'],
])

const isName = ({ grammar }: Word) => grammars[grammar]!.posDetail.startsWith('名詞-固有名詞')

/** 嚙む and 嚙ん are forms of 噛む, and 髙橋 is one of 高橋. */
function addPrintedForms(
  words: Word[][],
  forms: ReadonlyMap<string, string>,
  isMeant: (word: Word) => boolean = () => true,
): void {
  const known = new Set(words.map(group => group[0]!.surface))
  for (const [printed, plain] of forms)
    for (const group of words.filter(([word]) => word!.surface.includes(plain))) {
      const surface = group[0]!.surface.replaceAll(plain, printed)
      const meant = group.filter(isMeant)
      if (meant.length === 0 || known.has(surface)) continue
      known.add(surface)
      words.push(meant.map(word => ({ ...word, surface })))
    }
}

/** 煮こんで is a form of 煮込む. */
function addKanaEndings(words: Word[][]): void {
  const known = new Set(words.map(group => group[0]!.surface))
  for (const group of [...words]) {
    const surface = group[0]!.surface.replace(/(?<=.)込(?=[まみむめもん])/, 'こ')
    if (!known.has(surface)) words.push(group.map(word => ({ ...word, surface })))
  }
}

/** とり出した and 取りだした are forms of 取り出す. Only of what is no rare word: they are many. */
function addHalvesInKana(words: Word[][]): void {
  const groups = groupsBySurface(words)
  const usual = new Set(readGlosses('words').flatMap(({ forms }) => forms))
  const isVerb = ({ grammar }: Word) => grammars[grammar]!.pos === '動詞'
  for (const group of [...words]) {
    const verbs = group.filter(word => isVerb(word) && usual.has(word.lemma))
    const { surface = '', reading = '' } = verbs[0] ?? {}
    const [, first, second] = /^([一-龥][ぁ-ん]*)([一-龥]+[ぁ-ん]*)$/.exec(surface) ?? []
    if (!first || !second) continue
    const ending = groups.get(second)?.find(word => isVerb(word) && reading.endsWith(word.reading))
    if (!ending) continue
    const start = reading.slice(0, -ending.reading.length)
    // で揃う has a particle, and 行きすぎた is mostly going too often.
    if (start.length < 2 || ending.lemma === '過ぎる') continue
    for (const written of [start + second, first + ending.reading]) {
      if (groups.has(written)) continue
      const same = verbs.map(word => ({ ...word, surface: written, cost: word.cost - 1500 }))
      groups.set(written, same)
      words.push(same)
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

/** No word begins with one of these. */
const NEVER_FIRST = 'ぁぃぅぇぉっゃゅょゎんァィゥェォッャュョヮン'
const HIGHEST_COST = 0x7fff

/**
 * Stand-ins for unknown words that begin with a letter of `NEVER_FIRST`, which cost so much that
 * any other cut is taken before: しゃがんで is no し and ゃがんで.
 */
const makeUnlikely = (unknown: Word[][]): Word[][] =>
  unknown.map(words => words.map(word => ({ ...word, cost: HIGHEST_COST })))

/** In 雨やむまでここで待とう, むまでここ is no word: in hiragana the dictionary has most of what is said. */
const avoidHiragana = (unknown: Word[]): Word[] =>
  unknown.map(word => (word.surface === 'HIRAGANA' ? { ...word, cost: word.cost + 3000 } : word))

/**
 * `unknown` holds the stand-ins for unknown words of each kind, and the unlikely ones behind them;
 * `firstWord` is the first one's place.
 */
function readCharKinds(unknown: Word[][], firstWord: number) {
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

/**
 * Newspapers have a particle between a noun and its verb, where people say 水飲む. Each line of
 * link-costs.txt has the parts of speech of two neighbours and what is added to their cost.
 */
function changeLinkCosts(costs: Int16Array): void {
  const size = grammars.length
  readRows('link-costs.txt', row => {
    const [before = '', after = '', change = ''] = row.split(' ')
    const cost = costOf(change)
    grammars.forEach((last, i) => {
      if (!last.posDetail.startsWith(before)) return
      grammars.forEach((next, k) => {
        if (next.posDetail.startsWith(after)) costs[k * size + i]! += cost
      })
    })
  })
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
  changeLinkCosts(costs)
  return costs
}

/** Verbs of old books, as 戦ふ: 戦はできぬ is about 戦. */
const avoidOldVerbs = (words: Word[]): Word[] =>
  words.map(word =>
    word.lemma.endsWith('ふ') && grammars[word.grammar]!.pos === '動詞'
      ? { ...word, cost: word.cost + 3000 }
      : word,
  )

/**
 * Forms that stand before ぬ, or before ん in haste: in あぶがいる nothing is roasted, and からからだ is dry.
 * 俺んち has the ち of 散る, for want of another.
 */
const avoidRareForms = (words: Word[]): Word[] =>
  words.map(word => {
    const { pos, conj } = grammars[word.grammar]!
    const isRare =
      !hasKanji(word.surface) &&
      ((conj === '体言接続特殊２' && word.surface !== 'ち') ||
        (pos === '形容詞' && conj === '未然ヌ接続'))
    return isRare ? { ...word, cost: word.cost + 4000 } : word
  })

/** 山の上 and 城の前 are hardly ever the hamlets of that name. */
const avoidHamlets = (words: Word[]): Word[] =>
  /^[一-龥]の[一-龥]$/.test(words[0]!.surface)
    ? words.map(word =>
        /固有名詞-(地域|一般)/.test(grammars[word.grammar]!.posDetail) && word.cost > 8400
          ? { ...word, cost: word.cost + 4000 }
          : word,
      )
    : words

const ipadic = readWords('tid').map(avoidOldVerbs).map(avoidRareForms).map(avoidHamlets)
addSpokenWords(ipadic)
addKanaNouns(ipadic)
addAbilities(ipadic)
addSlurredAdjectives(ipadic)
addSounds(ipadic)
changeCosts(ipadic)
addPrintedForms(ipadic, PRINTED_FORMS)
addPrintedForms(ipadic, NAME_FORMS, isName)
addKanaEndings(ipadic)
addHalvesInKana(ipadic)
const nodes = treeOf(ipadic)
const known = nodes.flatMap(node => node.words)
const unknown = readWords('unk').map(avoidHiragana)
const textEdge: Word = { surface: '', grammar: 0, cost: 0, lemma: '', reading: '' }
const words = [...known, ...unknown.flat(), ...makeUnlikely(unknown).flat(), textEdge]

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
