import { useRef } from 'react'
import type { GestureResponderEvent, PressableProps } from 'react-native'
import { nativeOf } from './double-tap'

/** When React Native takes a press for a long one. */
const LONG_MS = 500

type Press = (event: GestureResponderEvent) => void

/** When it happened, and not when the app had time for it. Keys have no such time. */
function timeOf(event: GestureResponderEvent): number {
  const { timestamp, detail, timeStamp = Number.NaN } = nativeOf(event)
  return timestamp ?? (detail ? timeStamp : Number.NaN)
}

/**
 * A busy app gets to a long press only once the finger is gone again, and would take it for a tap:
 * instead of the menu of a row, the row would open.
 */
export function useHeld(
  onPress: Press | undefined,
  onLongPress: Press | null | undefined,
): Pick<PressableProps, 'onPress' | 'onLongPress' | 'onStartShouldSetResponderCapture'> {
  const touchedAt = useRef<number>(undefined)
  if (!onPress || !onLongPress) return { onPress, onLongPress }
  return {
    onStartShouldSetResponderCapture(event) {
      touchedAt.current = timeOf(event)
      return false
    },
    onPress(event) {
      const isLong = timeOf(event) - (touchedAt.current ?? Number.POSITIVE_INFINITY) >= LONG_MS
      touchedAt.current = undefined
      if (isLong) onLongPress(event)
      else onPress(event)
    },
    onLongPress,
  }
}
