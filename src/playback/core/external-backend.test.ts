import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PlayerStatus } from './backend'
import { ATTACH_TIMEOUT_MS, createExternalBackend } from './external-backend'

const at = (positionMs: number): PlayerStatus => ({
  positionMs,
  durationMs: 90_000,
  playing: true,
  ended: false,
})

const makeView = () => ({ play: vi.fn(), pause: vi.fn(), seekTo: vi.fn(), setRate: vi.fn() })

function open() {
  const backend = createExternalBackend()
  const seen: (number | string)[] = []
  backend.subscribe({
    time: ({ positionMs }) => seen.push(positionMs),
    cue: index => seen.push(`cue ${index}`),
  })
  return { backend, seen: () => seen.splice(0) }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('waits for the view of the item, which gets the speed set earlier', async () => {
  const { backend } = open()
  backend.setRate(1.5)
  const view = makeView()
  const load = backend.load('a')
  backend.attach('b', makeView())
  backend.attach('a', view)
  await load
  expect(view.setRate).toHaveBeenCalledWith(1.5)
  backend.play()
  expect(view.play).toHaveBeenCalled()
})

it('stops waiting when a view reports that it has no player', async () => {
  const { backend } = open()
  const load = expect(backend.load('a')).rejects.toThrow('播放器没准备好')
  backend.fail('b')
  backend.fail('a')
  await load
})

it('when an earlier load times out, a later one of the same item keeps waiting', async () => {
  const { backend } = open()
  const first = expect(backend.load('a')).rejects.toThrow('播放器没准备好')
  await vi.advanceTimersByTimeAsync(ATTACH_TIMEOUT_MS - 1000)
  const second = backend.load('a')
  await vi.advanceTimersByTimeAsync(1000)
  await first
  backend.attach('a', makeView())
  await second
})

it('ignores positions reported from before a seek', async () => {
  const { backend, seen } = open()
  const view = makeView()
  backend.attach('a', view)
  await backend.load('a')
  backend.setCues([
    { begin: 10_000, end: 11_000 },
    { begin: 60_000, end: 61_000 },
  ])
  backend.report('a', at(12_000))
  expect(seen()).toEqual(['cue 0', 12_000])
  await backend.seek(60_000)
  expect(view.seekTo).toHaveBeenCalledWith(60_000)
  expect(seen()).toEqual(['cue 1', 60_000])

  vi.advanceTimersByTime(100)
  for (const ms of [12_100, 59_600, 60_600]) backend.report('a', at(ms))
  expect(seen()).toEqual([])
  backend.report('a', at(60_200))
  backend.report('a', at(12_000))
  expect(seen()).toEqual([60_200, 'cue 0', 12_000])

  await backend.seek(60_000)
  vi.advanceTimersByTime(2000)
  seen()
  backend.report('a', at(5000))
  expect(seen()).toEqual([5000])
})

it('listens to and controls only the view that shows the loaded item', async () => {
  const { backend, seen } = open()
  const view = makeView()
  const detach = backend.attach('a', view)
  await backend.load('a')
  backend.report('b', at(1000))
  expect(seen()).toEqual([])

  // Another video is opened on top of it for a while.
  const detachOther = backend.attach('b', makeView())
  await backend.load('b')
  backend.report('a', at(1000))
  expect(seen()).toEqual([])
  detachOther()
  await backend.load('a')
  backend.play()
  expect(view.play).toHaveBeenCalledOnce()

  detach()
  await expect(backend.seek(0)).rejects.toThrow('播放器不在')
})
