import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { readDictionary } from './dictionary'
import { readMecabOutput } from './mecab/output'
import { createTokenizer } from './tokenizer'

const dictionary = readDictionary(readFileSync('assets/dict/ipadic.dat'))
const { tokenize, lexicon } = createTokenizer(dictionary)

const surfacesOf = (text: string) => tokenize(text).map(token => token.surface)

const spokenLines = readMecabOutput(
  readFileSync('src/analysis/tokenizer/mecab/spoken-lines.txt', 'utf8'),
).map(tokens => ({ text: tokens.map(token => token.surface).join(''), tokens }))

/** Lines that the word list and the rules for unknown words split better than MeCab. */
const BETTER = new Map([
  ['きゃりーぱみゅぱみゅの新曲、もう聴いた？', 'きゃ|りー|ぱみゅぱみゅ|の|新曲|、|もう|聴い|た|？'],
  [
    'ぴえんこえてぱおんって、もう誰も言わないよね。',
    'ぴえん|こえ|て|ぱおん|って|、|もう|誰|も|言わ|ない|よ|ね|。',
  ],
  ['駅前のラーメン屋、つぶれてなかった？', '駅前|の|ラーメン屋|、|つぶれ|て|なかっ|た|？'],
  ['行くっつったのに、来ねえし。', '行く|っつっ|た|のに|、|来|ねえ|し|。'],
  ['もう帰らなきゃ、終電なくなっちゃうよ。', 'もう|帰ら|なきゃ|、|終電|なくなっ|ちゃう|よ|。'],
  // MeCab sees 人参 (carrot) in it.
  [
    '外国人参政権について、専門家に話を聞きました。',
    '外国人参政権|について|、|専門|家|に|話|を|聞き|まし|た|。',
  ],
  // MeCab has no reading for スマホ and ポッドキャスト.
  [
    'ポッドキャストのフィードはhttps://example.jp/feed.xmlにあります。',
    'ポッドキャスト|の|フィード|は|https|://|example|.|jp|/|feed|.|xml|に|あり|ます|。',
  ],
  [
    'スマホのアプリをダウンロードしてみてください。',
    'スマホ|の|アプリ|を|ダウンロード|し|て|み|て|ください|。',
  ],
  // MeCab doesn't know 𠮷 as the 吉 of names.
  ['𠮷野家で😀😀を見た。', '𠮷野家|で|😀😀|を|見|た|。'],
  // MeCab reads 笑 as えみ, a name.
  ['いや、全然覚えてないです（笑）', 'いや|、|全然|覚え|て|ない|です|（|笑|）'],
])

it.each(spokenLines)('splits, tags and reads like MeCab: $text', ({ text, tokens }) => {
  const better = BETTER.get(text)
  if (better) expect(surfacesOf(text).join('|')).toBe(better)
  else expect(tokenize(text)).toEqual(tokens)
})

it.each([
  ['すごーい！', 'すごーい|！', 'すごーい|！', 'すごい'],
  ['高ーいなあ', '高ーい|なあ', 'たかーい|なあ', '高い'],
  ['やだぁ', 'や|だぁ', 'や|だぁ', 'や'],
  ['そーなんだ', 'そー|な|ん|だ', 'そー|な|ん|だ', 'そう'],
  ['待ってよぉ', '待っ|て|よぉ', 'まっ|て|よぉ', '待つ'],
  ['うわああああ、落ちる', 'うわああああ|、|落ちる', 'うわああああ|、|おちる', 'うわー'],
  ['やめてえええ！', 'やめ|てえええ|！', 'やめ|てえええ|！', 'やめる'],
  ['うおおおお', 'うおおおお', 'うおおおお', 'うおー'],
  ['あああれ', 'ああ|あれ', 'ああ|あれ', 'ああ'],
  ['めっっっちゃ好き', 'めっっっちゃ|好き', 'めっっっちゃ|すき', 'めっちゃ'],
])('finds the drawled words in %s', (text, surfaces, readings, lemma) => {
  const tokens = tokenize(text)
  expect(tokens.map(token => token.surface).join('|')).toBe(surfaces)
  expect(tokens.map(token => token.reading).join('|')).toBe(readings)
  expect(tokens[0]!.lemma).toBe(lemma)
})

it.each([
  ['', []],
  ['  ', ['  ']],
  [' 雨が \n降る\t', [' ', '雨', 'が', ' \n', '降る', '\t']],
  ['全角　スペース', ['全角', '　', 'スペース']],
])('keeps the spaces of %j', (text, surfaces) => {
  expect(surfacesOf(text)).toEqual(surfaces)
})

it.each([
  ['of sentences', '雨が降る。'],
  ['without sentence ends', '雨が降る'],
  ['of emoji', '😀'],
])('splits a long text %s into pieces of whole characters', (_, part) => {
  const text = `a${part.repeat(10_000)}`
  const surfaces = surfacesOf(text)
  expect(surfaces.join('')).toBe(text)
  expect(surfaces.filter(surface => !surface.isWellFormed())).toEqual([])
})

it('finds the entries with exactly this spelling, in dictionary order', () => {
  const found = lexicon('熱').map(({ reading, lemma, cost }) => [reading, lemma, cost])
  expect(found).toEqual([
    ['ねつ', '熱', 7832],
    ['ねっ', '熱', 7794],
    ['ねつ', '熱', 5794],
    ['あつ', '熱い', 4980],
    ['ほて', '熱る', 7160],
  ])
  expect(['', '熱ね', '東京特許', 'DEFAULT'].flatMap(lexicon)).toEqual([])
})
