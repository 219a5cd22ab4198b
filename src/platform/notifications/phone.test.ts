import { beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({ files: new Map<string, string>() }))

vi.mock('expo', () => ({ PermissionStatus: {} }))
vi.mock('expo-file-system', () => ({
  Paths: { document: 'documents' },
  File: class {
    readonly #path: string
    constructor(...parts: string[]) {
      this.#path = parts.join('/')
    }
    get exists() {
      return phone.files.has(this.#path)
    }
    textSync = () => phone.files.get(this.#path)
    write = (text: string) => phone.files.set(this.#path, text)
  },
}))
vi.mock('expo-notifications', () => ({
  setNotificationHandler() {},
  addNotificationResponseReceivedListener: () => ({ remove() {} }),
  getLastNotificationResponse: () => ({
    notification: { date: 1, request: { identifier: 'new', content: { data: {} } } },
  }),
}))

beforeEach(() => phone.files.clear())

it('reports the tap that opened the app once, even if the JavaScript restarts', async () => {
  vi.useFakeTimers()
  const onTap = vi.fn()
  for (const _ of ['start', 'restart']) {
    vi.resetModules()
    const { notifications } = await vi.importActual<typeof import('./index')>('./index.ts')
    notifications.onTap(onTap)
    vi.runAllTimers()
  }
  expect(onTap.mock.calls).toEqual([[{ id: 'new', date: 1, data: {} }]])
})
