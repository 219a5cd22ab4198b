import { expect, it } from 'vitest'
import { pickTranscript } from '@/core/db/transcript-link'
import { parseSrt } from './parse-srt'
import { cuesToSrt, tidyLine, transcriptToSrt } from './srt'
import { cuesToVtt, parseVtt } from './vtt'

it('writes SRT', () => {
  const cues = [
    { begin: 0, end: 1500.9, text: 'a\nb' },
    { begin: 360_000_000, end: 360_061_001, text: '漢字' },
  ]
  const srt = cuesToSrt(cues)
  expect(srt).toBe(
    '1\n00:00:00,000 --> 00:00:01,500\na\nb\n\n2\n100:00:00,000 --> 100:01:01,001\n漢字\n',
  )
  expect(parseSrt(srt)).toMatchObject([{ end: 1500, text: 'a\nb' }, cues[1]!])
  expect(cuesToSrt([])).toBe('')
})

it.each([
  [{ begin: 5, end: 9, text: 'ab', times: [5, 5], ref: 5.4 }, '1\n…\n<00:00:00.005>ab\n'],
  [{ begin: 5, end: 9, text: 'ab', times: [5], ref: 7.5 }, '1 ref:8\n…\nab\n'],
  [{ begin: 5, end: 9, text: '1 < 2 --> "R&B"' }, '1\n…\n1 &lt; 2 --&gt; "R&amp;B"\n'],
  // Surrogate pairs stay whole, whatever their times are.
  [{ begin: 5, end: 9, text: '😀b', times: [5, 6, 7] }, '1\n…\n<00:00:00.005>😀<00:00:00.007>b\n'],
])('writes %j as WebVTT', (cue, block) => {
  const vtt = cuesToVtt([cue])
  expect(vtt).toBe(`WEBVTT\n\n${block.replace('…', '00:00:00.005 --> 00:00:00.009')}`)
  expect(parseVtt(vtt)).toMatchObject([{ begin: 5, end: 9, text: cue.text }])
})

it('reads back its own WebVTT', () => {
  const cues = [
    { index: 0, begin: 0, end: 900, text: 'R&B\n&lt;', ruby: [], ref: 40 },
    { index: 1, begin: 900, end: 1000, text: '今日', ruby: [], times: [900, 950] },
    { index: 2, begin: 400_000_000, end: 400_000_001, text: 'x', ruby: [] },
  ]
  expect(parseVtt(cuesToVtt(cues))).toEqual(cues)
})

it('picks the most useful transcript', () => {
  const links = ['text/html', 'application/json', 'text/vtt', 'application/srt+json'].map(type => ({
    url: `https://a.example/${type}`,
    type,
  }))
  expect(pickTranscript(links)?.type).toBe('application/srt+json')
  expect(pickTranscript(links.slice(0, 3))?.type).toBe('text/vtt')
  expect(pickTranscript(links.slice(0, 1))).toBeNull()
  const translated = { url: '4', type: 'application/srt', language: 'en' }
  const spoken = { url: '5', type: 'text/vtt', language: 'ja-JP' }
  expect(pickTranscript([translated, spoken], 'ja')).toBe(spoken)
  expect(pickTranscript([translated], 'ja')).toBe(translated)
})

it.each([
  [
    'application/json',
    '{"segments":[{"startTime":1.5,"body":"こんにちは 世界"},{"body":"x"},{"startTime":2,"body":" "}]}',
    '1\n00:00:01,500 --> 00:00:01,500\nこんにちは世界\n',
  ],
  ['application/json', '{"version":"1.0"}', null],
  [
    'text/VTT',
    'WEBVTT\n\n00:01.000 --> 00:02.000\na\nb',
    '1\n00:00:01,000 --> 00:00:02,000\na b\n',
  ],
  [
    'application/srt',
    'WEBVTT\n\n00:01.000 --> 00:02.000\n\u3000\n雨\n\n00:02.000 --> 00:02.010\n雨\n\n00:02.010 --> 00:04.000\n雨\nだ',
    '1\n00:00:01,000 --> 00:00:02,000\n雨\n\n2\n00:00:02,010 --> 00:00:04,000\nだ\n',
  ],
  [
    'application/json',
    '{"segments":[{"startTime":1,"body":"a"},{"startTime":3,"endTime":4,"body":"b"}]}',
    '1\n00:00:01,000 --> 00:00:03,000\na\n\n2\n00:00:03,000 --> 00:00:04,000\nb\n',
  ],
  // Two parts of a line.
  [
    'application/json',
    '{"segments":[{"startTime":1,"endTime":3,"body":"We went"},{"startTime":1,"endTime":3,"body":"home."},{"startTime":3,"endTime":4,"body":"b"}]}',
    '1\n00:00:01,000 --> 00:00:03,000\nWe went home.\n\n2\n00:00:03,000 --> 00:00:04,000\nb\n',
  ],
  ['text/html', '1\n00:00:01,000 --> 00:00:02,000\na', null],
])('converts a transcript of type %s to SRT', (type, text, srt) => {
  expect(transcriptToSrt(text, type)).toBe(srt)
})

it.each([
  [
    'ああ 昨日 は 友達 と 京都 へ 行き まし た 。 駅 は とても 混ん で い て 、 座れ なかっ た ん です 。 でも',
    ['ああ昨日は友達と京都へ行きました。', '駅はとても混んでいて、座れなかったんです。', 'でも'],
  ],
  [
    "Well , I took the train to Kyoto yesterday . It was so full that we couldn't sit down . Anyway",
    [
      'Well, I took the train to Kyoto yesterday.',
      "It was so full that we couldn't sit down.",
      'Anyway',
    ],
  ],
])('groups a word-by-word transcript into lines: %s', (text, lines) => {
  const segments = text.split(' ').map((body, i) => {
    return { startTime: i / 2, endTime: (i + 1) / 2, body }
  })
  const srt = transcriptToSrt(JSON.stringify({ segments }), 'application/json')
  const cues = parseSrt(srt!)
  expect(cues.map(({ text }) => text)).toEqual(lines)
  const second = segments.findIndex(({ body }) => /[.。]/.test(body)) + 1
  expect(cues[1]!.begin).toBe(second * 500)
  const withBlanks = segments.flatMap(segment => {
    const blank = { startTime: segment.endTime, endTime: segment.endTime, body: ' ' }
    return /^[.,]/.test(segment.body) ? segment : [blank, segment]
  })
  expect(transcriptToSrt(JSON.stringify({ segments: withBlanks }), 'application/json')).toBe(srt)
  const words = segments.map(({ startTime, endTime, body }) => {
    return { begin: startTime * 1000, end: endTime * 1000, text: body }
  })
  expect(transcriptToSrt(cuesToVtt(words), 'text/vtt')).toBe(srt)
  const list = words.map(({ begin, end, text }) => ({ begin: begin * 4, end: end * 4, text }))
  expect(parseSrt(transcriptToSrt(cuesToVtt(list), 'text/vtt')!)).toHaveLength(list.length)
})

it.each(['text/vtt', 'application/srt'])('reads times without leading zeros as %s', type => {
  const times = ['0.860 --> 7.380', '59.240 --> 1:03.100', '59:59.500 --> 1:00:03.000']
  const srt = transcriptToSrt(times.map(time => `${time}\na`).join('\n\n'), type)
  expect(parseSrt(srt!).map(({ begin, end }) => [begin, end])).toEqual([
    [860, 7380],
    [59_240, 63_100],
    [3_599_500, 3_603_000],
  ])
})

it.each(['<html>', '{"segments":"none"}'])('rejects %s as a JSON transcript', text => {
  expect(() => transcriptToSrt(text, 'application/json')).toThrow()
})

it.each([
  ['今日は 晴れ\n です。', '今日は晴れです。'],
  ['客は 1 人だけ', '客は1人だけ'],
  [' iPhone 買った \n\n now ', 'iPhone 買った now'],
])('joins %j to one line', (text, line) => {
  expect(tidyLine(text)).toBe(line)
})
