import { type RefObject, useEffect, useImperativeHandle, useReducer, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  type WithTimingConfig,
  withDelay,
  withTiming,
} from 'react-native-reanimated'
import { useFrozen } from '@/core/state/frozen'
import { mix } from '@/design/color'
import { useTheme } from '@/design/theme'
import { easingOut } from '../kit/easing-out'

type Box = { x: number; y: number; w: number; h: number }

const SAME_ROW = 2
const ABOVE = 3

const USUAL_MOVE_MS = 240
const FADE_MS = 200
const LEAVE_MS = 150
const GROW_MS = 230
const GROW_DELAY_MS = 50
const GROW_FADE_MS = 140
/** Fraction of its width with which a box starts to grow, and to which it shrinks. */
const NARROW = 0.45

type Props = {
  /** The views of the sentence's words, and that of the sentence, their parent. */
  words: RefObject<(View | null)[]>
  sentence: RefObject<View | null>
  /** Set here. The parent calls it when a word's size changes, as when a font has loaded. */
  onResize: RefObject<(() => void) | null>
  /** Index of the word being spoken, or -1, and those of all words in its phrase. */
  at: number
  members: readonly number[]
  rtl: boolean
  /** Duration of the phrase, in ms. */
  pace?: number
  radius: number
  /** How far the box extends beyond its words on either side. */
  margin: number
}

/**
 * The box behind the current phrase. Slides along a row; shrinks and grows again to change rows.
 */
export function SenseBox(props: Props) {
  const { words, sentence, onResize, at, members, rtl, pace, radius, margin } = props
  const { c } = useTheme()
  const isFrozen = useFrozen()
  const main = useMovingBox()
  const leaving = useMovingBox()
  const last = useRef<Box>(null)
  const memberKey = members.join()
  const [layouts, measureAgain] = useReducer((count: number) => count + 1, 0)
  useImperativeHandle(onResize, () => measureAgain, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the box moves when these change.
  useEffect(() => {
    let isLate = false
    measure(words.current, sentence.current, at, members, margin).then(box => {
      if (!isLate) show(box)
    })
    return () => {
      isLate = true
    }
  }, [at, memberKey, layouts, isFrozen])

  function show(box: Box | null) {
    const from = last.current
    last.current = box
    if (!isFrozen && box && from && isSameBox(box, from)) return
    if (isFrozen || !box) {
      leaving.hide()
      if (box) main.put(box, 1)
      else main.hide(isFrozen ? 0 : FADE_MS)
      return
    }
    const moveMs = pace ? Math.round(Math.min(300, Math.max(130, pace * 0.6))) : USUAL_MOVE_MS
    if (from && Math.abs(from.y - box.y) <= SAME_ROW) {
      main.slide(box, { duration: moveMs, easing: Easing.inOut(Easing.cubic) })
      main.fadeIn(FADE_MS)
      return
    }
    const quick = (ms: number) => Math.round(ms * Math.min(1, moveMs / USUAL_MOVE_MS))
    const growsFromLeft = (!from || box.y > from.y) !== rtl
    const delay = from ? quick(GROW_DELAY_MS) : 0
    if (from) {
      leaving.put(from, 1)
      leaving.slide(narrow(from, !growsFromLeft), {
        duration: quick(LEAVE_MS),
        easing: Easing.in(Easing.quad),
      })
      leaving.hide(quick(LEAVE_MS))
    } else {
      leaving.hide()
    }
    main.put(narrow(box, growsFromLeft), 0)
    main.slide(box, { duration: quick(GROW_MS), easing: easingOut(Easing.cubic) }, delay)
    main.fadeIn(quick(GROW_FADE_MS), delay)
  }

  const look = [styles.box, { borderRadius: radius, backgroundColor: mix(c.panel, c.text, 0.18) }]
  return (
    <>
      <View style={styles.sentence} onLayout={() => measureAgain()} />
      <Animated.View testID="sense.box.leaving" style={[look, leaving.style]} />
      <Animated.View testID="sense.box" style={[look, main.style]} />
    </>
  )
}

const isSameBox = (a: Box, b: Box) => a.x === b.x && a.y === b.y && a.w === b.w && a.h === b.h

const narrow = ({ x, y, w, h }: Box, isAtLeft: boolean): Box => ({
  x: isAtLeft ? x : x + w * (1 - NARROW),
  y,
  w: w * NARROW,
  h,
})

function useMovingBox() {
  const x = useSharedValue(0)
  const y = useSharedValue(0)
  const w = useSharedValue(0)
  const h = useSharedValue(0)
  const opacity = useSharedValue(0)
  const style = useAnimatedStyle(() => ({
    left: x.get(),
    top: y.get(),
    width: w.get(),
    height: h.get(),
    opacity: opacity.get(),
  }))
  return {
    style,
    put(box: Box, shown: number) {
      x.set(box.x)
      y.set(box.y)
      w.set(box.w)
      h.set(box.h)
      opacity.set(shown)
    },
    slide(box: Box, timing: WithTimingConfig, delay = 0) {
      x.set(withDelay(delay, withTiming(box.x, timing)))
      y.set(withDelay(delay, withTiming(box.y, timing)))
      w.set(withDelay(delay, withTiming(box.w, timing)))
      h.set(withDelay(delay, withTiming(box.h, timing)))
    },
    fadeIn(duration: number, delay = 0) {
      opacity.set(withDelay(delay, withTiming(1, { duration })))
    },
    hide(duration = 0) {
      opacity.set(duration > 0 ? withTiming(0, { duration }) : 0)
    },
  }
}

/** Returns the box around the phrase's words in the same row as the word being spoken. */
async function measure(
  words: readonly (View | null)[],
  sentence: View | null,
  at: number,
  members: readonly number[],
  margin: number,
): Promise<Box | null> {
  const spoken = words[at]
  if (!spoken || !sentence) return null
  const placeOf = (word: View) =>
    new Promise<Box>(resolve => {
      word.measureLayout(sentence, (x, y, w, h) => resolve({ x, y, w, h }))
    })
  const anchor = await placeOf(spoken)
  const places = await Promise.all(members.flatMap(i => (words[i] ? placeOf(words[i]) : [])))
  const row = places.filter(({ y, w }) => w > 0 && Math.abs(y - anchor.y) <= SAME_ROW)
  if (row.length === 0) return null
  const left = Math.min(...row.map(({ x }) => x))
  const right = Math.max(...row.map(({ x, w }) => x + w))
  const bottom = Math.max(...row.map(({ y, h }) => y + h))
  return {
    x: left - margin,
    y: anchor.y - ABOVE,
    w: right - left + 2 * margin,
    h: bottom - anchor.y + 2 * ABOVE,
  }
}

const styles = StyleSheet.create({
  /** Fills the sentence, so that its `onLayout` reports when words may have moved. */
  sentence: { position: 'absolute', inset: 0, pointerEvents: 'none' },
  box: { position: 'absolute', pointerEvents: 'none' },
})
