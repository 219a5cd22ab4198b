vi.mock('@/platform/assets', () => ({ assets: {} }))

import { expect, it, vi } from 'vitest'
import { englishBreaks } from './english-breaks'
import { segmentText } from './generic'
import { breaksFromChunks, type SenseOptions, senseGroups } from './sense-groups'

/** Returns the phrases of a line, separated by bars. */
function phrasesOf(text: string, options: SenseOptions): string | null {
  const blocks = segmentText(text, null)
  const groups = senseGroups(blocks, options)
  return (
    groups &&
    blocks.map(({ top }, i) => (i > 0 && groups[i] !== groups[i - 1] ? `|${top}` : top)).join('')
  )
}

it.each([
  // Punctuation belongs to the word before it, opening punctuation to the word after it.
  ['ko', '“아니, 그래” (네)', '“아니, |그래” (네)'],
  // An unknown language
  ['xx', 'a b c d e f g h i', 'a b c |d e f |g h i'],
  [
    'fr',
    "Je suis resté à la maison parce qu'il pleuvait",
    "Je suis resté |à la maison |parce qu'il pleuvait",
  ],
  ['fr', 'Il a besoin de dormir', 'Il a besoin de dormir'],
  ['es', 'Me dijo que la reunión era el viernes', 'Me dijo |que la reunión era el viernes'],
  [
    'de',
    'Er steht jeden Morgen um sechs auf und geht los',
    'Er steht jeden Morgen |um sechs auf |und geht los',
  ],
  ['ru', 'Я остался дома, потому что шёл дождь', 'Я остался дома, |потому что шёл дождь'],
  [
    'ko',
    '한국어를 배우고 싶으면 매일 라디오를 들어야 합니다',
    '한국어를 배우고 싶으면 |매일 라디오를 들어야 합니다',
  ],
])('splits a line in "%s" into phrases: %s', (lang, text, phrases) => {
  expect(phrasesOf(text, { lang })).toBe(phrases)
})

it('finds no phrase in a line of punctuation', () => {
  expect(phrasesOf('… ?!', { lang: 'fr' })).toBeNull()
})

it("uses the caller's breaks, except those that would leave too short a phrase", () => {
  const text = 'aa bb cc dd ee ff'
  const at = (...words: number[]) => new Set(words.map(word => word * 2))
  expect(phrasesOf(text, { lang: 'en', breaks: at(1, 3) })).toBe('aa bb cc |dd ee ff')
  const weights = segmentText(text, null).map(({ kind }) => (kind === 'word' ? 2 : 1))
  expect(phrasesOf(text, { lang: 'ja', breaks: at(2, 3, 4), weights })).toBe('aa bb cc |dd ee ff')
})

it('begins a phrase after a pause', () => {
  const text = 'ab cd ef gh ij kl'
  // Two letters take 200 ms; before "gh" the speaker pauses.
  const times = Array.from(text, (_, i) => i * 100 + (i >= 9 ? 600 : 0))
  expect(phrasesOf(text, { lang: 'en', max: 9, times })).toBe('ab cd ef |gh ij kl')
  const short = times.map((ms, i) => (i >= 9 ? ms - 400 : ms))
  expect(phrasesOf(text, { lang: 'en', max: 9, times: short })).toBe(text)
})

it('finds the blocks at which chunks of the written line begin', () => {
  const blocks = [
    { kind: 'kanji', top: 'きょう', bottom: '今日' },
    { kind: 'kana', top: 'は', bottom: null },
    { kind: 'katakana-en', top: 'パン', bottom: 'bread' },
    { kind: 'kana', top: 'だ', bottom: null },
  ] as const
  expect(breaksFromChunks(blocks, ['今日は', 'パン', 'だ'])).toEqual(new Set([2, 3]))
  expect(breaksFromChunks(blocks, ['今', '日はパンだ'])).toEqual(new Set())
})

it.each([
  ['I stayed home because it rained', ['because']],
  ['I want to go home', []],
  ['She came in order to help', []],
  ['A lot of people think it’s easy', ['it’s']],
  ['The man who lives next door works for a company', ['who', 'works']],
  ['We listened to the radio in the kitchen', ['in']],
  ['I know. She knows.', null],
  ['   ', null],
])('finds where phrases can begin in %j', (text, words) => {
  const blocks = segmentText(text, null)
  const breaks = englishBreaks(blocks)
  expect(breaks && [...breaks].map(i => blocks[i]!.top)).toEqual(words)
})
