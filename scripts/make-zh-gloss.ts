// Makes assets/dict/zh-gloss.dat, what Japanese words are in Chinese, from our own lists:
// common-words.txt has the words of everyday talk in all their forms, the most frequent first,
// endings.txt has counters and suffixes, words.txt the others, rare-words.txt what one seldom meets,
// and uses/ what depends on the line, some of it on the kinds of nouns in noun-kinds.txt. ways.txt
// has how else translators say a word.
// Run make-dictionary.ts first. scripts/show-cards.ts shows what comes of it.
// npx tsx scripts/make-zh-gloss.ts
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { Converter } from 'opencc-js'
import { readDictionary } from '../src/analysis/tokenizer/dictionary'
import { hasKanji, toHiragana } from '../src/analysis/tokens'
import type { EntryRow } from '../src/translate/dict/entries'
import {
  endingKey,
  kindKey,
  SIGNS,
  TRADITIONAL_SIGNS,
  usesKey,
  waysKey,
} from '../src/translate/dict/words'
import { readList, readNounKinds, readUses, readWays, readWords } from './make-zh-gloss/read-list'
import { sortUses } from './make-zh-gloss/sort-uses'
import { verbSpellings } from './make-zh-gloss/verb-spellings'
import { potentialOf } from './potential'

const target = fileURLToPath(new URL('../assets/dict/zh-gloss.dat', import.meta.url))

const dictionary: EntryRow[] = JSON.parse(
  readFileSync(new URL('../assets/dict/jmdict-lite.dat', import.meta.url), 'utf8'),
)
const readingsOf = new Map<string, string[][]>()
for (const [kanji, kana] of dictionary)
  for (const form of kanji) readingsOf.set(form, [...(readingsOf.get(form) ?? []), kana])

const entries: Record<string, string[]> = {}

const words = readWords('words')
const timesSeen = new Map<string, number>()
for (const { forms, reading } of words)
  for (const form of new Set([...forms, reading]))
    timesSeen.set(form, (timesSeen.get(form) ?? 0) + 1)
const isAlone = (form: string) => timesSeen.get(form) === 1
for (const { forms, reading, glosses } of words) {
  for (const form of forms) {
    // 目標 is a goal, and a mark only when it is read めじるし.
    const isOnly =
      isAlone(form) && (readingsOf.get(form) ?? []).every(kana => kana.includes(reading))
    entries[isOnly ? form : `${form}|${toHiragana(reading)}`] = glosses
  }
  // Short ones can be parts of anything.
  if (reading.length > 2 && isAlone(reading)) entries[reading] = glosses
}

// In kana several words can look the same.
function inAllForms(list: ReturnType<typeof readList>): typeof entries {
  const found: typeof entries = {}
  for (const { forms, glosses } of list)
    for (const form of forms) found[form] = [...new Set([...(found[form] ?? []), ...glosses])]
  return found
}
const everyday = inAllForms(readList('common-words'))
Object.assign(entries, everyday)

// ココロ is 心, only louder.
const spoken = new Set(dictionary.flatMap(([, kana]) => kana))
const toKatakana = (text: string) =>
  text.replace(/[ぁ-ゖ]/g, kana => String.fromCharCode(kana.charCodeAt(0) + 0x60))
for (const [word, glosses] of Object.entries(everyday)) {
  const loud = toKatakana(word)
  if (/^[ぁ-ゖー]{2,}$/.test(word) && !spoken.has(loud)) entries[loud] ??= glosses
}

// カニ has an entry of its own, and is the same crab as 蟹.
const byReading = new Map<string, EntryRow[]>()
for (const row of dictionary)
  for (const reading of new Set(row[1].map(toHiragana)))
    byReading.set(reading, [...(byReading.get(reading) ?? []), row])
const ownGlosses = ([kanji, kana]: EntryRow) =>
  [...kanji, ...kana]
    .map(form => entries[`${form}|${toHiragana(kana[0]!)}`] ?? entries[form])
    .find(Boolean)
for (const row of dictionary) {
  const [kanji, kana, , senses] = row
  if (ownGlosses(row)) continue
  const isSame = (other: EntryRow) =>
    other !== row && other[3][0]!.some(gloss => senses[0]!.includes(gloss))
  const glosses = kana
    .flatMap(reading => byReading.get(toHiragana(reading))!)
    .filter(isSame)
    .map(ownGlosses)
    .find(Boolean)
  if (glosses) for (const form of kanji.length > 0 ? kanji : kana) entries[form] ??= glosses
}

// 読みかける is reading with something added.
const ADDED: readonly [ending: RegExp, add: (gloss: string) => string][] = [
  [/(?:始める|はじめる)$/, gloss => `开始${gloss}`],
  [/(?:続ける|つづける)$/, gloss => `继续${gloss}`],
  [/(?:終わる|終える|おわる)$/, gloss => `${gloss}完`],
  [/(?:直す|なおす)$/, gloss => `重新${gloss}`],
  [/(?:掛ける|かける)$/, gloss => `${gloss}到一半`],
  [/(?:過ぎる|すぎる)$/, gloss => `${gloss}过头`],
]
const toVerb = (stem: string) => [
  `${stem}る`,
  ...Array.from('いきぎしちにびみり', (kana, i) =>
    stem.endsWith(kana) ? stem.slice(0, -1) + 'うくぐすつぬぶむる'[i] : '',
  ).filter(Boolean),
]
for (const row of dictionary) {
  if (ownGlosses(row)) continue
  for (const form of row[0].length > 0 ? row[0] : row[1]) {
    const [ending, add] = ADDED.find(([ending]) => ending.test(form)) ?? []
    const glosses =
      ending &&
      toVerb(form.replace(ending, ''))
        .map(verb => entries[verb])
        .find(Boolean)
    if (add && glosses) entries[form] ??= glosses.slice(0, 1).map(add)
  }
}

for (const { forms, reading, glosses } of readWords('rare-words'))
  for (const form of forms) {
    const isOnly = (readingsOf.get(form) ?? []).length < 2
    entries[isOnly ? form : `${form}|${toHiragana(reading)}`] ??= glosses
  }

// SNS is also written ＳＮＳ.
for (const [kanji] of dictionary) {
  const forms = kanji.filter(form => /^[a-zａ-ｚ]/i.test(form))
  const glosses = forms.map(form => entries[form]).find(Boolean)
  if (glosses) for (const form of forms) entries[form] ??= glosses
}

const isAbility = ([, , , senses]: EntryRow) => senses[0]?.[0]?.startsWith('to be able to')
const abilities = new Set(
  dictionary.filter(isAbility).flatMap(([kanji, kana]) => [...kanji, ...kana]),
)
const listed = new Set(Object.keys(entries))
for (const [kanji, kana, codes] of dictionary) {
  const glossesOf = (form: string) => entries[`${form}|${kana[0]}`] ?? entries[form]
  // ふく is 服 too, which nobody is able to.
  const glossesInKana = (form: string) =>
    kanji.map(glossesOf).find(glosses => glosses?.some(gloss => entries[form]?.includes(gloss)))
  for (const form of [...kanji, ...kana]) {
    const able = potentialOf(form, codes)
    const isWritten = kanji.length === 0 || kanji.includes(form)
    const glosses = isWritten ? glossesOf(form) : glossesInKana(form)
    // 行ける has its own row in the lists.
    if (!able || !glosses || !abilities.has(able) || listed.has(able)) continue
    const senses = glosses.slice(0, 2).map(gloss => `能${gloss}`)
    // 滑れる is すべれる, and hardly ever ぬめれる.
    const key =
      entries[able] && kanji.includes(form) ? `${able}|${potentialOf(kana[0]!, codes)}` : able
    entries[key] ??= senses
  }
}

for (const [ending, glosses] of Object.entries(inAllForms(readList('endings'))))
  entries[endingKey(ending)] = glosses

for (const { forms, senses } of readWays())
  for (const form of forms.map(waysKey))
    entries[form] = [...new Set([...(entries[form] ?? []), ...senses])]

for (const { noun, kinds } of readNounKinds()) entries[kindKey(noun)] = kinds

sortUses()
for (const { forms, use } of readUses(verbSpellings(dictionary))) {
  for (const form of forms.map(usesKey)) entries[form] = [...(entries[form] ?? []), use]
}

// ネチネチ is ねちねち, too, and ムカッ of ムカッと the beginning of むかっと.
const MIMETIC = /^＿?(?:([ぁ-ゖー]{2,3})\1|(?![きもずや]っ|ちょっ)[ぁ-ゖー]{1,3}っと?)$/
for (const [word, glosses] of Object.entries(entries)) {
  const loud = toKatakana(word.replace(/と$/, ''))
  if (MIMETIC.test(word) && !spoken.has(loud.replace('＿', ''))) entries[loud] ??= glosses
}

// 空気が読めない: what one can do is said of the same things.
for (const [kanji, kana, codes] of dictionary)
  for (const form of [...kanji, ...kana]) {
    const able = potentialOf(form, codes)
    const uses = entries[usesKey(form)]?.filter(use => use.startsWith('[動詞] '))
    // つける is mostly 付ける.
    const isOtherVerb = entries[able ?? '']?.[0]?.startsWith('能') === false
    if (!able || !uses || !abilities.has(able) || isOtherVerb) continue
    const ofAble = uses.map(use => use.replace('：', '：能'))
    entries[usesKey(able)] = [...new Set([...(entries[usesKey(able)] ?? []), ...ofAble])]
  }

const ipadic = readDictionary(readFileSync(new URL('../assets/dict/ipadic.dat', import.meta.url)))
const toChinese = Converter({ from: 'jp', to: 'cn' })
// Some signs the converter leaves as they are, such as 戸, or only knows how they were written long ago.
const OLD = '倂竝敍愼擧槪澁甁硏緖飜萠衞襃郞鄕鑛鬭餠晄戸姫呉値呑渕讃舎冨倶騨舩埜邨'
const NEW = '并并叙慎举概涩瓶研绪翻萌卫褒郎乡矿斗饼晃户姬吴值吞渊赞舍富俱驒船野村'
const convert = (sign: string) => {
  const chinese = toChinese(sign)
  return NEW[OLD.indexOf(chinese)] ?? chinese
}
const signs = [...new Set(ipadic.nodeChar)]
  .map(code => String.fromCharCode(code))
  .filter(hasKanji)
  .map(sign => [sign, convert(sign)] as const)
  .filter(([japanese, chinese]) => chinese !== japanese && chinese.length === 1)
entries[SIGNS] = [signs.map(([japanese]) => japanese).join(''), signs.map(([, cn]) => cn).join('')]

const toSimplified = Converter({ from: 'tw', to: 'cn' })
const traditional = Array.from({ length: 0x9fff - 0x4e00 }, (_, i) =>
  String.fromCharCode(0x4e00 + i),
)
  .map(sign => [sign, toSimplified(sign)] as const)
  // 著名 is written so everywhere, and 乾 is also a name.
  .filter(([sign, cn]) => cn !== sign && cn.length === 1 && !'著乾'.includes(sign))
entries[TRADITIONAL_SIGNS] = [
  traditional.map(([sign]) => sign).join(''),
  traditional.map(([, cn]) => cn).join(''),
]

const sorted = Object.entries(entries).sort(([a], [b]) => (a < b ? -1 : 1))
// A line for each word, so that a change shows as what it is.
const rows = sorted.map(([word, glosses]) => `${JSON.stringify(word)}:${JSON.stringify(glosses)}`)
writeFileSync(target, `{"entries":{\n${rows.join(',\n')}\n}}\n`)
console.log(`${target}: ${sorted.length} words`)
