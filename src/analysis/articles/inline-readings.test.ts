import { expect, it } from 'vitest'
import { markTypedReadings, splitReadings } from './inline-readings'

it.each([
  ['今日（きょう）は晴(は)れ', '今日は晴れ', '今日きょう 晴は'],
  ['毎日お茶（おちゃ）、お茶（ちゃ）', '毎日お茶、お茶', 'お茶おちゃ 茶ちゃ'],
  ['20日（はつか）に母（はは）と', '20日に母と', '20日はつか 母はは'],
  ['食べ物（たべもの）', '食べ物（たべもの）', ''],
  ['優勝者（カナダ）と彼（たぶん本人）', '優勝者（カナダ）と彼（たぶん本人）', ''],
  ['東京都渋谷区神南（じんなん）', '東京都渋谷区神南（じんなん）', ''],
  ['1（いち）', '1（いち）', ''],
  ['大根（すりおろし）と豚肉、白菜、豆腐', '大根（すりおろし）と豚肉、白菜、豆腐', ''],
  ['図\u200B書\u200B館でwon\u00ADder', '図書館でwonder', ''],
])('takes the readings out of %s', (written, text, readings) => {
  const found = splitReadings(markTypedReadings([written])[0]!)
  expect(found.text).toBe(text)
  expect(
    found.ruby.map(({ start, end, reading }) => text.slice(start, end) + reading).join(' '),
  ).toBe(readings)
})
