import { expect, it, vi } from 'vitest'
import { useAccount } from '@/core/gate/account-state'
import { useGate } from '@/core/gate/gate'
import { patchDemo, useDemo } from '@/scenes/demo'
import { completeLogin } from './use-account-service'

vi.mock('./account', () => ({}))

it('signing in in a scene subscribes to the show that asked for it, once', () => {
  patchDemo(world => {
    world.sources = []
  })
  for (const sourceKey of ['yurutto', 'kansaiben', 'yurutto', 'rss:unknown']) {
    useGate.getState().show({ kind: 'subscribe', sourceKey })
    completeLogin()
  }
  expect(useAccount.getState().status).toBe('signedIn')
  expect(useGate.getState()).toMatchObject({ open: false, pending: null })
  expect(useDemo.getState().sources).toMatchObject([
    { key: 'yurutto', kind: 'podcast', title: 'ゆるっと雑談室ラジオ' },
    { key: 'kansaiben', kind: 'podcast', title: '関西弁で話そう' },
  ])
})
