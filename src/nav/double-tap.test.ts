import type { GestureResponderEvent } from 'react-native'
import { beforeEach, expect, it, vi } from 'vitest'
import { noteLayer, unlessFallen } from './double-tap'

vi.useFakeTimers({ toFake: ['performance', 'setTimeout'] })
beforeEach(() => {
  vi.advanceTimersByTime(10_000)
})

const tapAt = (pageX: number, onPress: () => void) =>
  unlessFallen(onPress)!({ nativeEvent: { pageX, pageY: 700 } } as GestureResponderEvent)

it('a key presses too, without a place', () => {
  const onPress = vi.fn()
  unlessFallen(onPress)!(new Event('keyup') as unknown as GestureResponderEvent)
  expect(onPress).toHaveBeenCalledOnce()
})

const close = () => noteLayer(false)
const nothing = () => {}

it.each([
  [
    'the second half of a double tap hits nothing below what it closed',
    200,
    150,
    close,
    nothing,
    0,
  ],
  ['a tap elsewhere counts', 260, 150, close, nothing, 1],
  ['a later one counts', 200, 400, close, nothing, 1],
  ['so does one on what has opened since', 200, 150, close, () => noteLayer(true), 1],
  ['and one where something else closed it', 200, 150, nothing, close, 1],
])('%s', (_, x, afterMs, press, meanwhile, times) => {
  tapAt(200, press)
  vi.advanceTimersByTime(afterMs)
  meanwhile()
  const below = vi.fn()
  tapAt(x, below)
  expect(below).toHaveBeenCalledTimes(times)
})
