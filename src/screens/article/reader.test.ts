import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createPageActions } from './page-actions'
import { createArticleReader, LINE_GAP_MS, type ReaderHost } from './reader'

const LINES = ['坂の上', '港の朝', '台風の夜']

/** Creates a reader whose voice ends each text when the test calls `end`. */
function setUp(settings: { repeat?: number | 'inf'; autoPause?: boolean; lines?: string[] } = {}) {
  const { repeat, autoPause = false, lines = LINES } = settings
  let state = { line: 0, playing: false, pass: 0 }
  const said: string[] = []
  const ends: ((isDone: boolean) => void)[] = []
  const host: ReaderHost = {
    count: () => lines.length,
    text: line => lines[line]!,
    get: () => state,
    set: patch => {
      state = { ...state, ...patch }
    },
    rate: () => 1,
    repeat: () => ({ on: repeat !== undefined, count: repeat ?? 3 }),
    autoPause: () => autoPause,
    heard: vi.fn(),
    failed: vi.fn(),
  }
  const reader = createArticleReader(host, {
    speak(text, _rate, onEnd) {
      said.push(text)
      ends.push(onEnd)
    },
    stop() {},
  })
  /** Ends a text, by default the last one. */
  const end = (isDone = true, nth = ends.length - 1) => {
    ends[nth]!(isDone)
    vi.advanceTimersByTime(LINE_GAP_MS)
  }
  return { reader, host, said, end, getState: () => state }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

it('stops at the last line', () => {
  const { reader, said, end, getState, host } = setUp()
  reader.start()
  for (const _ of LINES) end()
  expect(said).toEqual(LINES)
  expect(getState()).toEqual({ line: 2, playing: false, pass: 0 })
  expect(host.heard).toHaveBeenCalledTimes(3)
})

it('repeats each line as often as the setting says', () => {
  const twice = setUp({ repeat: 2 })
  twice.reader.start()
  for (let i = 0; i < 3; i++) twice.end()
  expect(twice.said).toEqual([LINES[0], LINES[0], LINES[1], LINES[1]])

  const endless = setUp({ repeat: 'inf' })
  endless.reader.start()
  for (let i = 0; i < 5; i++) endless.end()
  expect(endless.getState()).toEqual({ line: 0, playing: true, pass: 5 })
})

it('pauses at the current line when a word is looked up', () => {
  const { reader, end, getState } = setUp()
  reader.start()
  createPageActions(reader).lookUp(1)
  end()
  expect(getState()).toMatchObject({ line: 0, playing: false })
})

it('with auto-pause, stops after each line and resumes with the next', () => {
  const { reader, said, end, getState } = setUp({ autoPause: true })
  reader.start()
  end()
  expect(getState()).toEqual({ line: 1, playing: false, pass: 0 })
  reader.start()
  expect(said).toEqual([LINES[0], LINES[1]])
})

it('moves to other lines, and only speaks them while playing', () => {
  const { reader, said, getState } = setUp()
  reader.seek(9)
  expect(getState().line).toBe(2)
  reader.next()
  reader.seek(-5)
  expect([getState().line, said]).toEqual([0, []])
  reader.replay()
  reader.next()
  expect(said).toEqual([LINES[0], LINES[1]])
})

it('ignores the end of an earlier utterance', () => {
  const { reader, end, getState, said } = setUp()
  reader.start()
  reader.pause()
  end()
  expect(getState()).toEqual({ line: 0, playing: false, pass: 0 })
  reader.start()
  reader.next()
  end(true, 1)
  expect([getState().line, said.length]).toEqual([1, 3])
})

it('stops when the voice fails, and reports it once', () => {
  const { reader, end, getState, host } = setUp()
  reader.start()
  end()
  end(false)
  expect(getState()).toEqual({ line: 1, playing: false, pass: 0 })
  expect(host.failed).toHaveBeenCalledOnce()
})

it('does nothing without lines', () => {
  const { reader, getState } = setUp({ lines: [] })
  reader.start()
  expect(getState().playing).toBe(false)
})
