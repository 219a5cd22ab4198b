import { expect, it } from 'vitest'
import { kindsLabel } from './labels'

const TEXT = { gutenberg: 1 }

it.each([
  [0, null, '真人朗读'],
  [1800, null, '真人朗读 · 30 分'],
  [4500, TEXT, '真人朗读 · 1.3 小时 · 文字'],
  [7200, null, '真人朗读 · 2 小时'],
  [37_800, null, '真人朗读 · 11 小时'],
  [null, TEXT, '文字'],
])('describes a recording of %s s and the text %j as "%s"', (secs, text, label) => {
  const audio = secs === null ? null : { librivoxId: 1, secs }
  expect(kindsLabel({ id: '', title: '', author: '', cover: null, audio, text })).toBe(label)
})
