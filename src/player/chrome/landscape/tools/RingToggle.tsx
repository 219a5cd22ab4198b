import { Pressable, StyleSheet, type ViewStyle } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'

/** What opens and closes the tools is called the same on every skin. */
export const toggleLabel = (isOpen: boolean): string => (isOpen ? '收起工具' : '展开工具')

type Props = {
  /** Its centre in the window. */
  x: number
  y: number
  size: number
  icon: number
  isOpen: boolean
  onPress: () => void
}

export function RingToggle({ x, y, size, icon, isOpen, onPress }: Props) {
  const spoken = useAccessibilityLabel(toggleLabel(isOpen))
  const place: ViewStyle = { left: x - size / 2, top: y - size / 2, width: size, height: size }
  return (
    <Pressable
      role="button"
      aria-label={spoken}
      aria-expanded={isOpen}
      onPress={onPress}
      style={({ pressed }) => [
        styles.toggle,
        place,
        {
          opacity: isOpen ? 0.75 : 0.45,
          transform: [{ rotate: isOpen ? '90deg' : '0deg' }, { scale: pressed ? 0.9 : 1 }],
        },
      ]}
    >
      <Icon name={isOpen ? 'close' : 'options'} size={icon} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  toggle: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
})
