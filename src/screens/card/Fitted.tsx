import { type ReactNode, useRef, useState } from 'react'
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native'

type Props = {
  width: number
  /** Renders the content for a given width. */
  children: (width: number) => ReactNode
}

/** Fills the remaining height with the content centred, and scales it down if it doesn't fit. */
export function Fitted({ width, children }: Props) {
  const [scale, setScale] = useState(1)
  const available = useRef(0)
  const needed = useRef(0)

  function measure(height: typeof available, event: LayoutChangeEvent): void {
    height.current = event.nativeEvent.layout.height
    const excess = (needed.current * scale) / (available.current - PADDING)
    if (available.current > 0 && excess > 1) setScale(smaller(scale, excess))
  }

  const innerWidth = width / scale
  return (
    <View style={styles.container} onLayout={event => measure(available, event)}>
      <View
        onLayout={event => measure(needed, event)}
        style={[styles.content, { width: innerWidth, transform: [{ scale }] }]}
      >
        {children(innerWidth)}
      </View>
    </View>
  )
}

/** The square root suffices, because smaller text also has fewer lines. */
const smaller = (scale: number, excess: number) =>
  Math.floor((scale / Math.sqrt(excess)) * STEPS - 0.001) / STEPS

const STEPS = 20
/** Space above and below the content, in total. */
const PADDING = 80

const styles = StyleSheet.create({
  container: { flex: 1, justifyContent: 'center' },
  content: { flexShrink: 0, transformOrigin: 'left center' },
})
