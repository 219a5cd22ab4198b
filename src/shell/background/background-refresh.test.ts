import { beforeEach, expect, it, vi } from 'vitest'
import { backgroundRefresh, PREPARE_HEAD_START_MS, type RefreshSteps } from './background-refresh'

vi.mock('react-native', () => ({ AppState: {} }))
vi.mock('@/platform/background-task', () => ({ backgroundTasks: { define() {} } }))
vi.mock('../live-mode', () => ({}))
vi.mock('../start/open-storage', () => ({}))
vi.mock('@/feeds/auto-prep/after-refresh', () => ({}))
vi.mock('@/feeds/refresh/refresh', () => ({}))

let taken: string[]

const step =
  (name: string, work = async () => {}) =>
  () => {
    taken.push(name)
    return work()
  }
const fail = () => Promise.reject(new Error('no'))

const run = (steps: Partial<RefreshSteps> = {}) =>
  backgroundRefresh({
    appState: () => 'background',
    frozen: () => false,
    open: step('open'),
    refresh: step('refresh'),
    notify: step('notify'),
    prepare: step('prepare'),
    wait: () => new Promise(() => {}),
    ...steps,
  })

beforeEach(() => {
  taken = []
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

const ALL = ['open', 'refresh', 'notify', 'prepare']

it.each<[string, Partial<RefreshSteps>, boolean, string[]]>([
  ['goes through all steps', {}, true, ALL],
  ['touches nothing while the app is in front', { appState: () => 'active' }, false, []],
  ['touches nothing while frozen', { frozen: () => true }, false, []],
  ['ends where the data cannot be opened', { open: step('open', fail) }, false, ['open']],
  ['ends where the refresh fails', { refresh: step('refresh', fail) }, false, ALL.slice(0, 2)],
  ['goes on after failed notices', { notify: step('notify', fail) }, true, ALL],
  ['has done its work when preparing fails', { prepare: step('prepare', fail) }, true, ALL],
])('a run %s', async (_, steps, succeeds, expected) => {
  expect(await run(steps)).toBe(succeeds)
  expect(taken).toEqual(expected)
})

it('waits only so long for what is being prepared', async () => {
  const wait = vi.fn(async () => {})
  expect(await run({ prepare: () => new Promise(() => {}), wait })).toBe(true)
  expect(wait).toHaveBeenCalledWith(PREPARE_HEAD_START_MS)
})
