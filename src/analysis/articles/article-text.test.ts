import { expect, it } from 'vitest'
import {
  IMAGES_KEPT,
  imageLine,
  PARAS_KEPT,
  splitArticle,
  tidyWithImages,
  toStoredLines,
  webImage,
} from './article-text'
import { withReading } from './inline-readings'

const text = (...lines: string[]) => lines.join('\n').replaceAll('¶', '\uE000')

it('restores the sentences, paragraphs, images and readings of a stored text', () => {
  const page = [
    imageLine('https://a.example/a b.jpg', ' two\n  words '),
    '一つ。二つ。',
    '',
    // A page can have an icon at the beginning of a line.
    `\uE000三つ。${withReading('四', 'よっ')}つ。「${withReading('五', 'いつ')}つ」と${withReading('蜘蛛', 'くも')}。`,
    imageLine('https://a.example/b.jpg', withReading('森', 'もり')),
  ]
  const stored = [IMAGES_KEPT, PARAS_KEPT, ...toStoredLines(page)].join('\n')
  expect(splitArticle(stored)).toEqual({
    lines: ['一つ。', '二つ。', '三つ。', '四つ。', '「五つ」と蜘蛛。'],
    images: [
      { at: 0, src: 'https://a.example/a%20b.jpg', alt: 'two words' },
      { at: 5, src: 'https://a.example/b.jpg', alt: '森' },
    ],
    paras: [0, 2],
    ruby: new Map([
      [3, [{ start: 0, end: 1, reading: 'よっ' }]],
      [
        4,
        [
          { start: 1, end: 2, reading: 'いつ' },
          { start: 5, end: 7, reading: 'くも' },
        ],
      ],
    ]),
  })
})

it.each([
  ['no marks', text('a', '', '¶later', 'b'), undefined],
  ['a line before the first mark', text('a', '¶p', 'b', '¶p', '¶p', 'c', '¶p'), [0, 1, 2]],
  ['no lines', text('¶p', '¶img '), []],
])('finds the paragraphs of a text with %s', (_, stored, paras) => {
  expect(splitArticle(stored)).toMatchObject({ images: [], ...(paras && { paras }) })
  expect('paras' in splitArticle(stored)).toBe(paras !== undefined)
})

it('drops junk, old marks and repeated images', () => {
  const lines = text(
    ...['¶v2', '¶p2', '¶other', '¶p', '題', '¶img u 一', '¶p', '本文が始まる。', '¶img u 二'],
    ...['¶img v', '次の文。', '¶r 0-1つぎ', '最後の文。', '¶p', '関連記事', '¶r 0-2かんれん'],
  )
  const tidied = text(
    '¶p',
    '¶img u 一',
    '¶p',
    '本文が始まる。',
    '¶img v',
    '次の文。',
    '¶r 0-1つぎ',
    '最後の文。',
    '¶p',
  )
  expect(tidyWithImages(lines.split('\n'), '題').join('\n')).toBe(tidied)
})

it.each([
  [' /a.jpg ', 'https://a.example/a.jpg'],
  ['http://b.example/a.jpg', 'http://b.example/a.jpg'],
  ['javascript:alert(1)', null],
  ['https://', null],
  ['', null],
  [null, null],
])('resolves the image address %j', (url, resolved) => {
  expect(webImage(url, 'https://a.example/page')).toBe(resolved)
})
