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

it.each(spokenLines)('cuts, tags and reads as MeCab does: $text', ({ text, tokens }) => {
  expect(tokenize(text)).toEqual(tokens)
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
  ['without an end', '雨が降る'],
  ['of emoji', '😀'],
])('takes a long text %s in pieces, each of whole characters', (_, part) => {
  const text = `a${part.repeat(10_000)}`
  const surfaces = surfacesOf(text)
  expect(surfaces.join('')).toBe(text)
  expect(surfaces.filter(surface => !surface.isWellFormed())).toEqual([])
})

it('looks up what is written exactly so, in dictionary order', () => {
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
