import { useEffect, useMemo, useRef } from 'react'
import { Platform, StyleSheet } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { easingOut } from '../easing-out'
import { type DragSheetProps, SheetFrame } from './sheet-frame'

/** A sheet that can be dragged down to close it. */
export function DragSheet({ top, onClose, children }: DragSheetProps) {
  const height = useSharedValue(0)
  const down = useSharedValue(0)
  const moved = useAnimatedStyle(() => ({ transform: [{ translateY: down.get() }] }))
  const latestOnClose = useRef(onClose)
  useEffect(() => {
    latestOnClose.current = onClose
  })

  const canClose = onClose !== undefined
  const drag = useMemo(() => {
    const close = () => latestOnClose.current?.()
    const pan = Gesture.Pan()
      .enabled(canClose)
      .activeOffsetY(MIN_DRAG)
      .failOffsetY(-MIN_DRAG)
      .failOffsetX([-MIN_DRAG, MIN_DRAG])
      .onUpdate(({ translationY }) => {
        down.set(Math.max(0, translationY))
      })
      .onFinalize(({ translationY, velocityY }, hasEnded) => {
        const aim = translationY + velocityY * THROW_SECONDS
        if (!hasEnded || aim < height.get() / 2) {
          down.set(withTiming(0, SETTLE))
          return
        }
        down.set(
          withTiming(height.get(), SETTLE, isDone => {
            if (!isDone) return
            scheduleOnRN(close)
            // Moves back up, in case the page keeps the sheet open.
            down.set(withDelay(REOPEN_DELAY_MS, withTiming(0, SETTLE)))
          }),
        )
      })
    if (Platform.OS !== 'web') return pan
    return pan.runOnJS(true).onTouchesDown(({ changedTouches: [touch] }, gesture) => {
      if (touch && isForContent(touch.absoluteX, touch.absoluteY)) gesture.fail()
    })
  }, [canClose, down, height])

  return (
    <SheetFrame top={top}>
      <GestureDetector gesture={drag}>
        <Animated.View
          onLayout={({ nativeEvent }) => height.set(nativeEvent.layout.height)}
          style={[styles.sheet, moved]}
        >
          {children}
        </Animated.View>
      </GestureDetector>
    </SheetFrame>
  )
}

/**
 * How far a finger moves before the sheet follows. Phones offer the drag to the sheet before the
 * list in it, which starts to scroll after 8 px, and a fast finger may skip more than 10 px.
 */
const MIN_DRAG = Platform.OS === 'web' ? 10 : 32
/** For how many seconds a released sheet would move on, to decide whether it closes. */
const THROW_SECONDS = 0.2
const SETTLE = { duration: 220, easing: easingOut(Easing.cubic) }
const REOPEN_DELAY_MS = 300

/** Whether the touch is for a list, field or slider in the sheet. Browsers can't decide that. */
function isForContent(x: number, y: number): boolean {
  const touched = document.elementFromPoint(x, y)
  for (let element = touched; element; element = element.parentElement) {
    if (element.matches('input, textarea, [role=slider]')) return true
    const scrolls = element.scrollHeight > element.clientHeight
    if (scrolls && /auto|scroll/.test(getComputedStyle(element).overflowY)) return true
  }
  return false
}

const styles = StyleSheet.create({ sheet: { flexShrink: 1 } })
