import { expect, it } from 'vitest'
import { toSentences } from './article-text'

it.each([
  ['今日は晴れ。明日は？\n\n  次の行', ['今日は晴れ。', '明日は？', '次の行']],
  ['「行く。」と言った。そう。', ['「行く。」と言った。', 'そう。']],
  ['Dr. Smith left in 1999. Why?', ['Dr. Smith left in 1999.', 'Why?']],
  ['   ', []],
])('cuts %j into sentences', (text, sentences) => {
  expect(toSentences(text)).toEqual(sentences)
})
