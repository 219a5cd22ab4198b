import { hasKanji } from '../../src/analysis/tokens'
import { readRows } from '../rows'
import { cheapest, createAdder, formsByLemma, groupsBySurface } from './find-words'
import { grammars, type Word } from './ipadic'

// Adds words from the lists in scripts/.

/** Removes the common ending from both texts. */
function stems(a: string, b: string): [string, string] {
  let same = 0
  while (same < Math.min(a.length, b.length) && a.at(-1 - same) === b.at(-1 - same)) same++
  return [a.slice(0, a.length - same), b.slice(0, b.length - same)]
}

/**
 * Adds words with all their forms. Each line of spoken-words.txt has a word that IPADIC lacks, its
 * reading, and a word of IPADIC that inflects like it: "ヤバい やばい ダサい" also adds ヤバく and ヤバかっ. With a
 * dictionary form and a part of speech at the end, the line adds only that form: "くださり くださり おっしゃり
 * くださる 動詞".
 */
export function addSpokenWords(words: Word[][]): void {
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
    if (meant.length === 0) throw new Error(`${like} isn't a dictionary form`)
    for (const form of meant) {
      const surface = stem + form.surface.slice(likeStem.length)
      const reading = readingStem + form.reading.slice(likeReadingStem.length)
      add({ ...form, surface, lemma: written, reading })
    }
  }
  for (const list of ['spoken-words.txt', 'whole-words.txt', 'names.txt']) readRows(list, addRow)
}

/** In kana these are mostly something else, as in いいんかい, くれない and 食べたからか. */
const OTHERWISE_IN_KANA =
  'いいんかい かいいん ていいん ていへん せいなん なんかい なんてん あいたい かいたい かいてん しんじゃ かんじゃ もうじゃ ' +
  'だいじゃ もうじゅう きょうはく たいちゅう いいわたし もうがっこう そうかいや そうあたり ちょうしん ちょうかい きょうかい ' +
  'きょうほん いったりきたり あがったり つきはじめ まにあわせ ほしいまま おいそがしい くれない たからか あきない しにたい ' +
  'まじない いましめ かたより てはじめ てなおし でどころ なのはな なばかり やまのて ひとのみ いしかい ままとも きりかえ ' +
  'ふりかえ うえかえ もうてん てきれい ちゅうこ てんねん てんもん けんじゃ じゃけん こうへん ておくれ なんだい ぞうさん ' +
  'みてくれ しょうに たいとく ようさん まんがか かいせん はきもの しょもう'

/** Numbers with a counter: いっかい is 一回 rather than 一介, and さんさい 三歳 rather than 山菜. */
const COUNTED = /^(?:いち|いっ|さん|じゅう|ろく|ろっ|はち|はっ|ひゃく|ひゃっ|せん)..?$/

/**
 * Adds nouns in kana, as in casual writing or for children, of which IPADIC has few: はみがきこ, とりはだ.
 * The shorter a word, the more easily it is found in other text.
 */
export function addKanaNouns(words: Word[][]): void {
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
