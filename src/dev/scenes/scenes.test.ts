import { beforeEach, expect, it, vi } from 'vitest'
import { useAccount } from '@/core/gate/account-state'
import { useGate } from '@/core/gate/gate'
import { resetAllStores } from '@/core/state/create-store'
import { useFrozenStore } from '@/core/state/frozen'
import type { ScreenCode } from '@/nav/codes'
import { useScreen } from '@/nav/screen-store'
import { useNowPlaying } from '@/playback/core/now-playing'
import { patchDemo, sel, useDemo } from '@/scenes/demo'
import { FIXTURES } from '@/scenes/fixtures'
import { useQuickUi } from '@/screens/quick/quick-ui'
import { useDemoTodayUi } from '@/screens/today/demo/demo-today-ui'
import { useTodayUi } from '@/screens/today/today-ui'
import { SCENES } from './scenes'

vi.mock('@/nav/app-router')
vi.mock('@/platform/sounds', () => ({ sounds: {} }))

beforeEach(resetAllStores)

it("shows the sign-in sheet over a new user's home page", () => {
  SCENES.H56?.()
  expect(useAccount.getState().status).toBe('neverSignedIn')
  expect(useDemo.getState().sources).toEqual([])
  expect(useNowPlaying.getState()).toMatchObject({ itemKey: null, cue: 86 })
  expect(useGate.getState()).toMatchObject({ open: true, pending: { sourceKey: 'yurutto' } })
  expect(useScreen.getState().overlay).toBe('H56')
})

const CHANGING =
  'H02 H03 H03b H07 H09e H13 H17 H22 H23 H23b H33 H34 H38 H39b H43 H43b H48 H51b H52 H52b H55b H63b'

it.each(CHANGING.split(' ') as ScreenCode[])(
  'the scene of %s finds the demo data that it changes',
  code => {
    SCENES[code]?.()
    expect(useDemo.getState()).not.toEqual(FIXTURES)
  },
)

it.each([
  [{}, 'dokushokai-40'],
  [{ overlay: 'cardMenu' }, 'dokushokai-40'],
  [{ overlay: 'filter' }, null],
])('opens the feed with %j and the menu of %s', (params, menu) => {
  useFrozenStore.getState().set(false, params)
  SCENES.H64?.()
  expect(useDemoTodayUi.getState().view).toBe('feed')
  expect(useTodayUi.getState().menu).toBe(menu)
})

it('changes the demo data of a scene, and continues if it is missing', () => {
  SCENES.H05?.()
  expect(sel.prep('ep129')).toMatchObject({ state: 'running' })
  SCENES.H63b?.()
  expect(sel.prep('ep129')).toMatchObject({ state: 'queued', paused: true })

  patchDemo(world => {
    world.prep = []
  })
  SCENES.H63b?.()
  expect(useDemo.getState().prep).toEqual([])
})

it('shows the result of each speech point in the finished quick review', () => {
  SCENES.H30?.()
  const { index, marks = {}, savedNo } = useQuickUi.getState().round ?? {}
  const count = (mark: string) => Object.values(marks).filter(other => other === mark).length
  expect([index, count('known'), count('saved'), count('skipped')]).toEqual([18, 9, 3, 6])
  expect(savedNo).toEqual({
    'kansai|やで|だよ': 55,
    'shukuyaku|とく|ておく': 86,
    'shukuyaku|ちゃう|てしまう': 84,
  })
})
