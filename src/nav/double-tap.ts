import type { GestureResponderEvent, NativeTouchEvent } from 'react-native'

// Prevents click-through: the second tap of a double tap would hit whatever the first one
// uncovered. If the first tap opened something, the second would close it again.

const DOUBLE_TAP_MS = 300
/** The largest distance between the two taps of a double tap. */
const MAX_DISTANCE = 24

let last = { x: 0, y: 0, at: 0 }
/** Whether a press is being handled. Reset by a timer, after React has rendered the result. */
let isPressing = false
let pressed: GestureResponderEvent['currentTarget'] | null = null
/** Whether the last press opened or closed an overlay; null once something else has undone it. */
let lastChange: 'opened' | 'closed' | null = null

/** Called when an overlay appears or disappears. */
export const noteOverlay = (isOpen: boolean): void => {
  const now = isOpen ? 'opened' : 'closed'
  if (isPressing) lastChange = now
  else if (lastChange !== now) lastChange = null
}

/** Returns the control whose press is being handled, or null. */
export const pressedControl = () => (isPressing ? pressed : null)

/** Returns the native event. For key presses, React Native for Web passes it directly. */
export const nativeOf = (event: GestureResponderEvent) =>
  (event.nativeEvent ?? event) as Partial<NativeTouchEvent & UIEvent>

/** Makes a press handler ignore click-through taps. */
export const ignoreClickThrough = (onPress: (() => void) | undefined) =>
  onPress &&
  ((event: GestureResponderEvent) => {
    const { pageX = Number.NaN, pageY: y = Number.NaN, detail } = nativeOf(event)
    // A key's click has coordinates too, the corner of the page, but its `detail` is 0.
    const x = detail === 0 ? Number.NaN : pageX
    const at = performance.now()
    const isSecond =
      at - last.at < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < MAX_DISTANCE
    if (lastChange && isSecond) return
    last = { x, y, at }
    lastChange = null
    isPressing = true
    pressed = event.currentTarget
    setTimeout(() => {
      isPressing = false
    }, 0)
    onPress()
  })
