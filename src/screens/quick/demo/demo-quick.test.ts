import { expect, it, vi } from 'vitest'
import { FIXTURES } from '@/scenes/fixtures'
import { resumeLabel, scopeLabel } from '../quick-labels'
import { demoQuick } from './demo-quick'

vi.mock('@/platform/assets', () => ({ assets: {} }))
vi.mock('@/platform/sounds', () => ({ sounds: {} }))

it("starts the demo world's round in the middle", () => {
  const round = demoQuick(FIXTURES, 'sento')!
  expect([scopeLabel(round), resumeLabel(round)]).toEqual(['读到 02', '回到 02 接着读'])
  expect(demoQuick(FIXTURES, 'ep128')!.start).toMatchObject({ index: 6, elapsedSec: 192 })
  expect(demoQuick(FIXTURES, 'ep57')).toBeNull()
})
