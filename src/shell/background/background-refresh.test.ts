import { beforeEach, expect, it, vi } from 'vitest'
import { backgroundRefresh, LIMIT_MS, type RefreshSteps } from './background-refresh'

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
    finish: step('finish'),
    prepare: step('prepare'),
    wait: () => new Promise(() => {}),
    ...steps,
  })

beforeEach(() => {
  taken = []
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

const ALL = ['open', 'refresh', 'notify', 'finish', 'prepare']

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

it.each<[string, boolean]>([
  ['prepare', true],
  ['refresh', false],
])('ends before the system ends it, also where %s hangs', async (name, succeeds) => {
  const wait = vi.fn(() => new Promise(resolve => setImmediate(resolve)))
  expect(await run({ [name]: () => new Promise(() => {}), wait })).toBe(succeeds)
  expect(wait).toHaveBeenCalledWith(LIMIT_MS)
})
