import { type DimensionValue, StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { type Palette, useTheme } from '@/design/theme'
import { radius } from '@/design/tokens'

export type SkeletonLine = { h: number; w: DimensionValue; tone: keyof Palette }

type Props = { lines: readonly SkeletonLine[]; accessibilityLabel?: string }

/** A placeholder for text that is still loading. */
export function Skeleton({ lines, accessibilityLabel = '加载中' }: Props) {
  const { c } = useTheme()
  return (
    <View
      accessible
      role="progressbar"
      testID="skeleton"
      aria-label={useAccessibilityLabel(accessibilityLabel)}
      style={[styles.panel, { backgroundColor: c.panel, borderColor: c.line }]}
    >
      {lines.map(({ h, w, tone }, index) => (
        <View
          key={index.toString()}
          testID="skeleton.line"
          style={{ height: h, width: w, borderRadius: h === 14 ? 7 : 5, backgroundColor: c[tone] }}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    gap: 12,
    marginTop: 8,
    marginHorizontal: 16,
    padding: 16,
    borderWidth: 1,
    borderRadius: radius.panel,
  },
})
