import { expect, it, vi } from 'vitest'

const stay = vi.hoisted(() => vi.fn())
vi.mock('expo', () => ({ requireOptionalNativeModule: () => ({ stay }) }))
vi.mock('react-native', () => ({ AppRegistry: { registerHeadlessTask() {} } }))

// Imports `index.ts` by its path, because unit tests resolve to `index.web.ts`.
const { stayAwake, allowSleep } = await vi.importActual<typeof import('./index')>('./index.ts')

const MIN = 60_000

it('lets the device sleep once the work is over, but not during playback', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const requestedMin = () => stay.mock.calls.splice(0).map(([ms]) => ms / MIN)
  stayAwake()
  stayAwake('work')
  stayAwake('work')
  expect(requestedMin()).toEqual([3, 30])
  vi.advanceTimersByTime(2 * MIN)
  stayAwake()
  expect(requestedMin()).toEqual([28])
  vi.advanceTimersByTime(MIN)
  allowSleep('work')
  expect(requestedMin()).toEqual([2])
  vi.advanceTimersByTime(3 * MIN)
  stayAwake('work')
  allowSleep('work')
  expect(requestedMin()).toEqual([30, 0])
})
