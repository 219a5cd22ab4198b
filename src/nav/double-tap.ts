import type { GestureResponderEvent, NativeTouchEvent } from 'react-native'

// Who taps twice on a button that closes what it stands on would hit, the second time, whatever
// comes to light below. Where the first tap opens something, the second would close it again.

const DOUBLE_TAP_MS = 300
/** How far apart two taps of one finger fall. */
const REACH = 24

let last = { x: 0, y: 0, at: 0 }
/** What a press does at once is drawn before the next timer. */
let isPressing = false
let pressed: GestureResponderEvent['currentTarget'] | null = null
/** What the last press did to a layer, until something else has undone it. */
let done: 'opened' | 'closed' | null = null

/** Something lies over a page, or is gone from there. */
export const noteLayer = (isThere: boolean): void => {
  const now = isThere ? 'opened' : 'closed'
  if (isPressing) done = now
  else if (done !== now) done = null
}

/** The control whose press is being drawn. */
export const pressedNow = () => (isPressing ? pressed : null)

/** React Native for browsers hands on the browser's own event where a key presses. */
export const nativeOf = (event: GestureResponderEvent) =>
  (event.nativeEvent ?? event) as Partial<NativeTouchEvent & UIEvent>

/** The press of a control, but for such a second tap. */
export const unlessFallen = (onPress: (() => void) | undefined) =>
  onPress &&
  ((event: GestureResponderEvent) => {
    const { pageX = Number.NaN, pageY: y = Number.NaN, detail } = nativeOf(event)
    // A key's click has a place too, the corner of the page, but counts no clicks.
    const x = detail === 0 ? Number.NaN : pageX
    const at = performance.now()
    const isSecond = at - last.at < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < REACH
    if (done && isSecond) return
    last = { x, y, at }
    done = null
    isPressing = true
    pressed = event.currentTarget
    setTimeout(() => {
      isPressing = false
    }, 0)
    onPress()
  })
