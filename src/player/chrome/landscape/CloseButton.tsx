import { Pressable, StyleSheet } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { useWindowFrame } from '@/ui/kit/window-frame'
import { toolSizes } from './tools/ring'

/** Sits in the upper left corner, clear of the longest lines. */
export function CloseButton({ onPress }: { onPress: () => void }) {
  const frame = useWindowFrame()
  const { cell, icon } = toolSizes(frame.width)
  const left = frame.insets.left + 8 - (cell - icon) / 2
  return (
    <Pressable
      role="button"
      aria-label={useAccessibilityLabel('回到播放器')}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { left, top: frame.insets.top + 4, width: cell, height: cell },
        pressed && styles.pressed,
      ]}
    >
      <Icon name="chevronDown" size={icon} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { position: 'absolute', alignItems: 'center', justifyContent: 'center', opacity: 0.45 },
  pressed: { transform: [{ scale: 0.9 }] },
})
