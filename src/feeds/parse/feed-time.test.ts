import { expect, it } from 'vitest'
import { feedTime } from './feed-time'

it.each([
  ['Fri, 06 Mar 2026 09:00:00 +0900', '2026-03-06T00:00:00.000Z'],
  ['6 March 26 09:00 JST', '2026-03-06T00:00:00.000Z'],
  ['金, 06-Mar-2026 09:00:00 GMT', '2026-03-06T09:00:00.000Z'],
  ['Fri, 06 Mar 2026 09:00:00 -0330', '2026-03-06T12:30:00.000Z'],
  ['Fri, 06 Mar 2026', '2026-03-06T00:00:00.000Z'],
  ['2026-03-06T09:00:00.25+09:00', '2026-03-06T00:00:00.250Z'],
  ['2026/3/6 9:00', '2026-03-06T09:00:00.000Z'],
  ['0000-00-00 00:00:00', undefined],
  ['Mon, 01 Jan 0001 00:00:00 +0000', undefined],
  ['Fri, 06 Foo 2026 09:00:00 GMT', undefined],
  ['yesterday', undefined],
])('reads %s as %s', (text, time) => {
  expect(feedTime(text)).toBe(time && Date.parse(time))
})
