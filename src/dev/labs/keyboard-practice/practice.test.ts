import { beforeEach, expect, it } from 'vitest'
import { directTarget, practiceTarget } from '@/study/typing/target'
import { createPractice, type PracticeHost } from './practice'

const word = (top: string) => ({ kind: 'kana', top, bottom: null }) as const

/** The second line has nothing to type. */
const LINES = [[word('ねこ')], [word('！')], [word('いぬ')]].map(practiceTarget)

const CUES = LINES.map((_, i) => ({ begin: i * 2000, end: i * 2000 + 1500 }))

let clock: number
let position: number
let paused: boolean
let log: string[]
let isReady: boolean

const firstFrom = (from: number) => LINES.findIndex((line, i) => i >= from && line.units.length > 0)

const host = (): PracticeHost => ({
  targetOf: line => LINES[line] ?? null,
  cues: () => CUES,
  hasAnalysis: () => isReady,
  firstPractisable: firstFrom,
  nextPractisable: line => firstFrom(line + 1),
  playback: () => ({
    currentIndex: -1,
    jump(line) {
      position = CUES[line]!.begin
      paused = false
    },
  }),
  player: () => ({
    now: position,
    paused,
    pause() {
      paused = true
    },
  }),
  now: () => clock,
  hold() {},
  muteRepeat() {},
  restoreRepeat() {},
  active() {},
  progress() {},
  flash: text => log.push(text),
  sound: {
    warm() {},
    key() {},
    pass: () => log.push('♪'),
    error: () => log.push('✗'),
  },
  onChange() {},
})

type Practice = ReturnType<typeof createPractice>

const type = (practice: Practice, ...keys: string[]) =>
  keys.map(key => practice.key({ key, isForOthers: false }))

/** Advances the clock, and playback with it. */
function pass(practice: Practice, ms: number) {
  for (let i = 0; i < ms; i += 100) {
    clock += 100
    if (!paused) position += 100
    practice.tick()
  }
}

beforeEach(() => {
  clock = 10_000
  position = 0
  paused = true
  log = []
  isReady = true
})

it('stops at the end of each line, and continues once it is typed', () => {
  const practice = createPractice(host())
  practice.start()
  type(practice, ...'neko')
  expect(practice.state).toBe('passed')
  pass(practice, 1600)
  expect([position, paused]).toEqual([1500, true])
  pass(practice, 1000)
  expect(practice.state).toBe('passed')
  pass(practice, 300)
  // The line without a word is skipped.
  expect(practice.state).toBe('listening')
  expect(position).toBeGreaterThanOrEqual(4000)

  pass(practice, 3000)
  expect([position, paused]).toEqual([5500, true])
  // When the line is played again, playback stops at its end again.
  position = 4100
  paused = false
  pass(practice, 3000)
  expect([position, paused]).toEqual([5500, true])
  type(practice, ...'inu')
  pass(practice, 1400)
  expect([practice.state, log.at(-1)]).toEqual(['done', '本集练完了'])
})

it('reports a mistake once, and accepts no keys until it is deleted', () => {
  const practice = createPractice(host())
  practice.start()
  type(practice, ...'nakokoko')
  expect(log.slice(1)).toEqual(['✗', '打错了（な），退格改对'])
  expect(practice.progress).toMatchObject({ pos: 0, error: true })
  type(practice, 'Backspace', ...'neko')
  expect([practice.state, log.at(-1)]).toEqual(['passed', '♪'])
})

it("ignores keys that aren't meant for it", () => {
  const practice = createPractice(host())
  expect(type(practice, 'n')).toEqual([false])
  practice.start()
  expect(practice.key({ key: 'n', isForOthers: true })).toBe(false)
  expect(type(practice, 'F5', 'Tab', ' ', 'ArrowDown')).toEqual([false, false, true, true])
  practice.suspend(true)
  expect(type(practice, 'n')).toEqual([false])
  practice.suspend(false)
  expect(type(practice, 'Escape', 'n')).toEqual([true, false])
  expect(practice.state).toBe('off')
})

it("waits until the line's readings are ready", () => {
  isReady = false
  const practice = createPractice(host())
  practice.start()
  expect([practice.state, log]).toEqual(['waiting', ['读音还没准备好，稍等一下']])
  isReady = true
  practice.analysisReady()
  expect(practice.state).toBe('listening')
  practice.render(1)
  expect(practice.state).toBe('waiting')
  practice.render(2)
  expect(practice.state).toBe('listening')
})

it('shows how to type a letter that the keyboard may lack', () => {
  const line = directTarget([word('été')])
  const practice = createPractice({ ...host(), targetOf: () => line })
  practice.start()
  type(practice, 'Tab')
  expect(log.at(-1)).toBe('é：e')
})
