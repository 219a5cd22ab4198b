import type { GestureResponderEvent, NativeTouchEvent } from 'react-native'

// Who taps twice on a button that closes what it stands on would hit, the second time, whatever
// comes to light below.

const DOUBLE_TAP_MS = 300
/** How far apart two taps of one finger fall. */
const REACH = 24

let last = { x: 0, y: 0, at: 0 }
/** What a press does at once is drawn before the next timer. */
let isPressing = false
/** The last press closed something, and nothing lies there anew. */
let hasClosed = false

/** Something lies over a page, or is gone from there. */
export const noteLayer = (isThere: boolean): void => {
  if (isThere) hasClosed = false
  else if (isPressing) hasClosed = true
}

/** React Native for browsers hands on the browser's own event where a key presses. */
export const nativeOf = (event: GestureResponderEvent) =>
  (event.nativeEvent ?? event) as Partial<NativeTouchEvent & UIEvent>

/** The press of a control, but for such a second tap. */
export const unlessFallen = (onPress: (() => void) | undefined) =>
  onPress &&
  ((event: GestureResponderEvent) => {
    const { pageX: x = Number.NaN, pageY: y = Number.NaN } = nativeOf(event)
    const at = performance.now()
    const isSecond = at - last.at < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < REACH
    if (hasClosed && isSecond) return
    last = { x, y, at }
    hasClosed = false
    isPressing = true
    setTimeout(() => {
      isPressing = false
    }, 0)
    onPress()
  })
