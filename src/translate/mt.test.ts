import { expect, it, vi } from 'vitest'
import { secureStore } from '@/platform/secure-store'
import { useMtStatus } from '@/transcripts/mt-stores'
import { initMt } from './mt'

it("translation stays off if the stored choice can't be read at start", async () => {
  vi.spyOn(secureStore, 'get').mockRejectedValue(new Error('locked'))
  const set = vi.spyOn(secureStore, 'set').mockResolvedValue()
  await initMt(true)
  expect(useMtStatus.getState().status).toMatchObject({ enabled: false })
  expect(set).not.toHaveBeenCalled()
})
