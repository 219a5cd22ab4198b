import { View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import type { ColorToken } from '@/design/theme'

/** The icon below the number of a saved line. */
export const SavedMark = ({ size, color }: { size: number; color: ColorToken }) => (
  <View accessible role="img" aria-label={useAccessibilityLabel('已收藏')} style={BELOW_LABELS}>
    <Icon name="saved" size={size} color={color} />
  </View>
)

const BELOW_LABELS = { marginTop: 4 }
