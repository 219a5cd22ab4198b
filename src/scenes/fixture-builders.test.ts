import { beforeEach, expect, it } from 'vitest'
import { P } from './demo-hits'
import { cueOf, fixtureErrors, hitsIn, type PlacedHit } from './fixture-builders'

beforeEach(() => {
  fixtureErrors.length = 0
})

it.each<[string, string, PlacedHit[], number[]]>([
  ['in order', 'んとんや', [P.n, P.n, P.ya], [0, 2, 3]],
  ['by the surrounding text', 'みんな来たんや', [[P.n, 'たんや'], P.ya], [5, 6]],
])('finds hits %s', (_, line, specs, starts) => {
  expect(hitsIn(line, specs).map(({ start }) => start)).toEqual(starts)
  expect(fixtureErrors).toEqual([])
})

it("omits a hit that isn't at its stated position, and reports it", () => {
  const { analysis, ...cue } = cueOf({
    index: 3,
    at: '10:25',
    blocks: [['かんがえとく', '考えとく'], ['わ。']],
    hits: [P.toku, P.honma],
    subtext: { ruleId: 'subtext.noni', text: 'のに', gist: '' },
  })
  expect(cue).toEqual({
    index: 3,
    begin: 625_000,
    end: 629_000,
    text: 'かんがえとくわ。',
    kanjiLine: '考えとくわ。',
  })
  expect(analysis).toMatchObject({
    blocks: [
      { start: 0, end: 4 },
      { start: 4, end: 6 },
    ],
    hits: [{ text: 'とく', start: 2, end: 4, catShort: '缩约' }],
    subtext: [],
  })
  expect(fixtureErrors).toEqual([
    '假数据：「考えとくわ。」里找不到「ほんま」',
    '假数据：「考えとくわ。」里找不到「のに」',
  ])
})
