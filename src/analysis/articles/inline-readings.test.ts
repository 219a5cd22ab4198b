import { expect, it } from 'vitest'
import { markTypedReadings, splitReadings } from './inline-readings'

it.each([
  ['今日（きょう）は晴(は)れ', '今日は晴れ', '今日きょう 晴は'],
  ['毎日お茶（おちゃ）、お茶（ちゃ）', '毎日お茶、お茶', '茶ちゃ 茶ちゃ'],
  ['今日[きょう]は【はれ】、雪《ゆき》', '今日は【はれ】、雪', '今日きょう 雪ゆき'],
  ['20日（はつか）に母（はは）と', '20日に母と', '20日はつか 母はは'],
  [
    '私が食（た）べ物（もの）と焼き魚（やきざかな）を',
    '私が食べ物と焼き魚を',
    '食た 物もの 焼や 魚ざかな',
  ],
  ['新しい（あたらしい）本をお願い（おねがい）', '新しい本をお願い', '新あたら 願ねが'],
  ['優勝者（カナダ）と彼（たぶん本人）', '優勝者（カナダ）と彼（たぶん本人）', ''],
  ['東京都渋谷区神南（じんなん）', '東京都渋谷区神南（じんなん）', ''],
  ['1（いち）', '1（いち）', ''],
  ['大根（すりおろし）と豚肉、白菜、豆腐', '大根（すりおろし）と豚肉、白菜、豆腐', ''],
  ['図\u200B書\u200B館でwon\u00ADder', '図書館でwonder', ''],
])('extracts the readings of %s', (written, text, readings) => {
  const found = splitReadings(markTypedReadings([written])[0]!)
  expect(found.text).toBe(text)
  expect(
    found.ruby.map(({ start, end, reading }) => text.slice(start, end) + reading).join(' '),
  ).toBe(readings)
})
