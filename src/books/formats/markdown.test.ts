import { expect, it } from 'vitest'
import { markdownToText } from './markdown'

it.each([
  ['## 市場 ##\r\n朝', '\n\n§§市場\n\n\n朝'],
  ['##### 五\n```\n# code\n```\n', '##### 五\n\n'],
  ['![船](a.png)[港](b.html)の**朝**と`駅`', '港の朝と駅'],
  ['- 塩\n 2. 水\n> 砂糖', '塩\n水\n砂糖'],
  ['2 * 3 * 4', '2 * 3 * 4'],
])('reads %j', (markdown, text) => {
  expect(markdownToText(markdown)).toBe(text)
})
