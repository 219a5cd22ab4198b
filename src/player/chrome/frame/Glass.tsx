import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { flatten } from '@/design/color'
import { useTheme } from '@/design/theme'
import { shadow } from '@/design/tokens'
import { useNamedGroup } from '@/ui/kit/named-group'
import { useChromeAudit } from '../chrome-audit'

type Props = {
  radius: number
  /** Position and size. */
  style?: StyleProp<ViewStyle>
  /** Whether to include it in the design audit, as a bar over the content. Needs a `testID`. */
  chrome?: boolean
  testID?: string
  accessibilityLabel?: string
  children?: ReactNode
}

/** The background of a floating bar. It is opaque, since a blur would cost too much. */
export function Glass({ radius, style, chrome, testID, accessibilityLabel, children }: Props) {
  const { name, c } = useTheme()
  const { onLayout } = useChromeAudit(chrome ? testID : undefined)
  const drop = { boxShadow: name === 'light' ? shadow.glassLight : shadow.glass }
  const fill = { backgroundColor: flatten(c.glassFill, c.bg), borderColor: c.hairline }
  return (
    <View
      testID={testID}
      onLayout={onLayout}
      {...useNamedGroup(accessibilityLabel)}
      style={[{ borderRadius: radius }, drop, style]}
    >
      <View style={[styles.background, { borderRadius: radius }, fill]} />
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  background: { ...StyleSheet.absoluteFill, borderWidth: 1, pointerEvents: 'none' },
})
