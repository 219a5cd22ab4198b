import { afterEach, expect, it } from 'vitest'
import { resetAllStores } from '@/core/state/create-store'
import { type ArticleStart, useArticleUi } from './article-ui'
import { shownChinese } from './chinese-line'
import { overlayOfCode, overlayOfParam, screenOf } from './codes'
import { articleMeta } from './labels'
import { joinSentences, paragraphsOf } from './paragraphs'

afterEach(resetAllStores)

it.each([
  [['今日は', 'Hello', 'world'], '今日はHello world'],
  [['', 'a'], 'a'],
  [['𠮷', 'a'], '𠮷a'],
  [['One.', 'Two.'], 'One. Two.'],
])('joins %j to %s', (sentences, text) => {
  expect(joinSentences(sentences)).toBe(text)
})

it('puts sentences into their paragraphs, or each into its own', () => {
  const sentences = ['朝。', '港。', '夜。']
  expect(paragraphsOf(sentences, [0, 2])).toEqual([
    { start: 0, text: '朝。港。' },
    { start: 2, text: '夜。' },
  ])
  expect(paragraphsOf(sentences, undefined).map(({ text }) => text)).toEqual(sentences)
})

it.each([
  ['山田', ['10月4日', '', '12 句'], ['山田', ' · 10月4日 · 12 句']],
  [null, ['12 句'], ['12 句']],
  ['山田', [''], ['山田']],
])('heads an article by %s with %j', (byline, facts, texts) => {
  expect(articleMeta(byline, facts).map(({ text }) => text)).toEqual(texts)
})

it('opens only what an article can begin with', () => {
  expect(overlayOfParam('menu')).toBe('menu')
  expect(overlayOfParam('lookup')).toBeNull()
  expect(overlayOfCode('H18b')).toBe('appearance')
  expect(overlayOfCode('H07')).toBeNull()
  expect(screenOf({ summaryOnly: true, overlay: 'more' })).toBe('H58')
})

it('goes on where the user left an article, and begins another one anew', () => {
  const start: ArticleStart = {
    line: 4,
    playing: false,
    overlay: null,
    menuLine: null,
    explainLine: null,
  }
  const { enter, set } = useArticleUi.getState()
  enter('a', start)
  set({ line: 7, heard: [4, 5, 6], texts: ['朝'] })
  enter('a', { ...start, overlay: 'menu', menuLine: 4 })
  expect(useArticleUi.getState()).toMatchObject({ line: 7, heard: [4, 5, 6], menuLine: 4 })
  enter('b', start)
  expect(useArticleUi.getState()).toMatchObject({ key: 'b', line: 4, heard: [], texts: [] })
})

it.each([
  ['off', { heard: [2], revealed: 2 }, {}],
  ['afterCue', { heard: [], revealed: null }, {}],
  ['afterCue', { heard: [2], revealed: null }, { zh: '早上' }],
  ['masked', { heard: [], revealed: 2 }, { zh: '早上' }],
  ['masked', { heard: [], revealed: 1 }, { zh: '早上', maskTap: expect.anything() }],
  ['always', { heard: [], revealed: null }, { zh: '早上' }],
] as const)('shows the Chinese line in mode %s after %j', (mode, ui, shown) => {
  expect(shownChinese(2, { zh: '早上' }, mode, ui)).toEqual(shown)
})
