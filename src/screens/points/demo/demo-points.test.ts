import { expect, it, vi } from 'vitest'
import { P } from '@/scenes/demo-hits'
import { FIXTURES } from '@/scenes/fixtures'
import type { PointsChoice } from '../points-view'
import { demoPointsView } from './demo-points'

vi.mock('@/platform/assets', () => ({ assets: {} }))

const ALL: PointsChoice = { scope: 'all', cat: 'all', expanded: [] }

it.each([
  ['ep128', 'played', 47, 18],
  ['all', 'all', 47, 18],
  ['sento', 'played', 4, 4],
  ['sento', 'all', 7, 4],
] as const)('the demo world has speech points for %s, scope %s', (id, scope, total, toReview) => {
  const view = demoPointsView(FIXTURES, id, undefined, { ...ALL, scope })
  expect(view?.total).toBe(total)
  expect(view?.quickLabel).toContain(`速刷 ${toReview} 个`)
})

it('the demo world only counts points that were marked as known later', () => {
  const quickAfter = (known: readonly string[]) =>
    demoPointsView(
      { ...FIXTURES, known: known.map(key => ({ key, kind: 'point', at: '' })) },
      'ep128',
      undefined,
      ALL,
    )?.quickLabel
  expect(quickAfter([])).toContain('速刷 19 个')
  expect(quickAfter([P.shindoi.ruleId, P.ya.ruleId])).toContain('速刷 17 个')
})
