import { afterEach, expect, it, vi } from 'vitest'
import { useSettings } from '@/core/settings/settings'
import { resetAllStores } from '@/core/state/create-store'
import { confirmCellular, declineCellular, dismissCellular, useDownloadAsk } from './cellular-ask'

afterEach(resetAllStores)

it.each([
  ['“yes”', confirmCellular, { wifiOnly: false, cellularAsked: true }, 1],
  ['“no”', declineCellular, { wifiOnly: true, cellularAsked: true }, 0],
  ['“not now”', dismissCellular, { wifiOnly: true, cellularAsked: false }, 0],
])('applies the answer %s', (_, answer, settings, runs) => {
  const run = vi.fn()
  useDownloadAsk.getState().set({ kind: 'cache', keys: ['a'], run })
  answer()
  expect(run).toHaveBeenCalledTimes(runs)
  expect(useSettings.getState().s).toMatchObject(settings)
  expect(useDownloadAsk.getState().ask).toBeNull()
})
