import { expect, it } from 'vitest'
import { lineLang } from './line-lang'

it.each([
  ['今日は', 'ja'],
  ['今天ー很好', 'ja'],
  ['今天很好', 'zh'],
  ['안녕', 'ko'],
  ['Привет, OK', 'ru'],
  ['OK！', 'latin'],
  ['123 ♪', 'none'],
])('recognises %s as %s', (line, lang) => {
  expect(lineLang(line)).toBe(lang)
})
