import { useEffect, useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { cubicBezier } from 'react-native-reanimated'
import { schedule } from '@/core/state/frozen'
import { squareAt } from '../skins/frame'
import { RingToggle } from './RingToggle'
import { placeTools, type ToolKey, type ToolRing, toolSizes } from './ring'
import { ToolCell } from './ToolCell'
import type { Tool } from './use-tools'

/** During playback, the tools close this long after the last press. */
const AUTO_CLOSE_MS = 4000

type Props = {
  ring: ToolRing
  /** Width of the window. */
  width: number
  tools: Record<ToolKey, Tool>
  isOpen: boolean
  isPlaying: boolean
  /** Number of presses on the tools and on their toggle. Each one restarts the timer. */
  presses: number
  onPress: () => void
  onClose: () => void
  /** Adds a toggle in the centre of the ring, for skins that have none of their own. */
  onToggle?: () => void
}

/** Tools that fly out around a point. */
export function RadialTools(props: Props) {
  const { ring, width, tools, isOpen, isPlaying, presses, onPress, onClose, onToggle } = props
  const placed = useMemo(() => placeTools(ring), [ring])
  const { cell, icon } = toolSizes(width)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each press restarts the timer
  useEffect(() => {
    if (isOpen && isPlaying) return schedule(onClose, AUTO_CLOSE_MS)
  }, [presses, isOpen, isPlaying, onClose])
  return (
    <View style={styles.layer}>
      {onToggle && <Backdrop ring={ring} cell={cell} isOpen={isOpen} />}
      {placed.map(({ key, ...place }) => (
        <ToolCell
          key={key}
          {...place}
          x={ring.cx + place.dx}
          y={ring.cy + place.dy}
          tool={tools[key]}
          size={cell}
          iconSize={icon}
          isOpen={isOpen}
          onPress={onPress}
        />
      ))}
      {onToggle && (
        <RingToggle
          x={ring.cx}
          y={ring.cy}
          size={cell}
          iconSize={icon}
          isOpen={isOpen}
          onPress={onToggle}
        />
      )}
    </View>
  )
}

const EASE_OUT = cubicBezier(0.33, 1, 0.68, 1)

/** A pale disc that keeps the tools readable over the leaves and the text. */
function Backdrop({ ring, cell, isOpen }: { ring: ToolRing; cell: number; isOpen: boolean }) {
  const radius = Math.max(...ring.arcs.map(({ r }) => r)) + cell / 2 + 24
  return (
    <Animated.View
      testID="radial.backdrop"
      style={[
        styles.backdrop,
        {
          ...squareAt(ring.cx, ring.cy, 2 * radius),
          borderRadius: radius,
          opacity: isOpen ? 1 : 0,
          transform: [{ scale: isOpen ? 1 : 0.86 }],
          transitionProperty: ['opacity', 'transform'],
          transitionDuration: isOpen ? 240 : 180,
          transitionTimingFunction: EASE_OUT,
        },
      ]}
    />
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  backdrop: {
    position: 'absolute',
    backgroundColor: 'rgba(246, 243, 237, 0.72)',
    borderWidth: 1,
    borderColor: 'rgba(42, 34, 27, 0.06)',
    pointerEvents: 'none',
  },
})
