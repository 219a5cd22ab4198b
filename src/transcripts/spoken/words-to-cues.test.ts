import { readFileSync } from 'node:fs'
import { beforeAll, expect, it, vi } from 'vitest'
import { configureTokenizer } from '@/analysis/tokenizer/service'
import { segmenter } from '@/transcribe/segmenter'
import type { TimedWord } from './spoken-text'
import { type CueOptions, wordsToCues } from './words-to-cues'

vi.mock('@/platform/assets', () => ({ assets: {} }))

beforeAll(() => {
  const readFile = async () => readFileSync('assets/dict/ipadic.dat')
  configureTokenizer({ readFile, fixReadings: tokens => tokens })
})

/** Times words at 100 ms per letter; "<500>" is a pause of 500 ms. */
function say(text: string, piece: RegExp) {
  const words: TimedWord[] = []
  const speech: [number, number][] = []
  let from = 1000
  let at = from
  for (const part of text.split(/(<\d+>)/)) {
    const [, pause] = /^<(\d+)>$/.exec(part) ?? []
    if (pause) {
      speech.push([from, at])
      from = at += Number(pause)
      continue
    }
    for (const found of part.match(piece) ?? []) {
      const word = found.trim()
      const end = at + (/[\p{L}\p{N}]/u.test(word) ? word.length * 100 : 0)
      words.push({ text: word, start: at, end, space: found !== word })
      at = end
    }
  }
  return { words, speech: [...speech, [from, at] as const] }
}

const LETTERS = /\s?./gu
const PIECES = /\s?(\p{L}{1,4}|\p{N}+|[^\s\p{L}\p{N}])/gu

async function linesOf(language: string, text: string, options?: CueOptions) {
  const segment = await segmenter(language)
  const { words, speech } = say(text, /^(ja|zh|th)$/.test(language) ? LETTERS : PIECES)
  return wordsToCues(words, speech, language, { segment, ...options }).map(({ text }) => text)
}

it.each([
  [
    'ja',
    'はい、皆さんこんにちは。<600>先週友達と京都へ行ってきた話をしようと思います。<900>まず朝の六時に起きて、<300>新幹線に乗るために東京駅まで電車で行ったんですけど、<250>その電車がものすごく混んでいて、座れなかったんです。「え、マジで？」って思いました。<700> iPhone 15 で写真も撮りました<900>そうですね',
    [
      'はい、皆さんこんにちは。',
      '先週友達と京都へ行ってきた話をしようと思います。',
      'まず朝の六時に起きて、新幹線に乗るために東京駅まで電車で行ったんですけど、その電車がものすごく混んでいて、座れなかったんです。',
      '「え、マジで？」',
      'って思いました。',
      'iPhone 15 で写真も撮りました',
      'そうですね',
    ],
  ],
  [
    'zh',
    '大家好，欢迎收听我们的节目。<600>今天我们想和大家聊一聊最近非常热门的人工智能话题<350>尤其是它对普通人的工作和生活到底会产生什么样的影响还有我们应该怎么样去面对它<900>我觉得吧，<400>这个问题没有标准答案',
    [
      '大家好，欢迎收听我们的节目。',
      '今天我们想和大家聊一聊最近非常热门的人工智能话题',
      '尤其是它对普通人的工作和生活到底会产生什么样的影响还有我们应该怎么样去面对它',
      '我觉得吧，这个问题没有标准答案',
    ],
  ],
  [
    'en',
    " I'm here with Dr. Emily Carter, who works at the U.S. Geological Survey.<500> What happened there?<900> Well, um,<850> the simplest way to put it is that we measured about 3.5 million small earthquakes last year, most of them in some 12,000 places where nobody had expected any.",
    [
      "I'm here with Dr. Emily Carter, who works at the U.S. Geological Survey.",
      'What happened there?',
      'Well, um,',
      'the simplest way to put it is that we measured about 3.5 million small earthquakes last year,',
      'most of them in some 12,000 places where nobody had expected any.',
    ],
  ],
  [
    'th',
    'สวัสดีครับ<500> วันนี้ผมจะเล่าเรื่อง การเดินทางไปเชียงใหม่',
    ['สวัสดีครับ', 'วันนี้ผมจะเล่าเรื่อง การเดินทางไปเชียงใหม่'],
  ],
])('splits %s into readable lines', async (language, text, lines) => {
  expect(await linesOf(language, text, { pauseMs: 800 })).toEqual(lines)
})

it('splits a line without punctuation only between words', async () => {
  const spoken =
    '昨日の夜に駅の近くの小さなレストランで友達と一緒に晩ご飯を食べていたら隣の席に座っていたプログラマーの人が急に話しかけてきてびっくりしました'
  expect(await linesOf('ja', spoken)).toEqual([
    '昨日の夜に駅の近くの小さなレストランで友達と一緒に晩ご飯を食べていたら',
    '隣の席に座っていたプログラマーの人が急に話しかけてきてびっくりしました',
  ])
  expect(await linesOf('ja', 'ラ'.repeat(61))).toEqual(['ラ'.repeat(61)])
})

it('ends an unfinished line before a long silence', async () => {
  expect(await linesOf('ja', 'そういえば、<45000>と夕方の窓、<3000>始まります。')).toEqual([
    'そういえば、',
    'と夕方の窓、始まります。',
  ])
})

it.each<[string, TimedWord[], [number, number][], CueOptions, [string, number, number][]]>([
  [
    'slightly before its first word',
    [
      { text: 'うん。', start: 200, end: 500 },
      { text: 'はい。', start: 2000, end: 2500 },
    ],
    [],
    {},
    [
      ['うん。', 0, 200],
      ['はい。', 1650, 2150],
    ],
  ],
  [
    'for as long as speech was detected',
    [
      { text: 'うん。', start: 1200, end: 3000 },
      { text: 'はい。', start: 3000, end: 3600 },
    ],
    [
      [1000, 2400],
      [3290, 3650],
    ],
    { leadMs: 0 },
    [
      ['うん。', 1000, 2400],
      ['はい。', 3290, 3650],
    ],
  ],
  [
    'only after the previous one',
    [
      { text: 'うん。', start: 1000, end: 1050 },
      { text: 'はい。', start: 1100, end: 1900 },
    ],
    [],
    { leadMs: 0 },
    [
      ['うん。', 1000, 1200],
      ['はい。', 1200, 1900],
    ],
  ],
  [
    'from the first part of a character split across words',
    [
      { text: '\ufffd', start: 0, end: 300 },
      { text: '\ufffd', start: 300, end: 600 },
      { text: '鬱だ', start: 600, end: 1000 },
    ],
    [],
    { leadMs: 0 },
    [['鬱だ', 0, 1000]],
  ],
  ['never without text', [{ text: ' ', start: 0, end: 900 }], [[0, 900]], {}, []],
])('shows a line %s', (_, words, speech, options, lines) => {
  const cues = wordsToCues(words, speech, 'ja', options)
  expect(cues.map(({ text, begin, end }) => [text, begin, end])).toEqual(lines)
})
