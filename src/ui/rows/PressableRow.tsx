import { type ReactNode, useRef } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Grow, LongPressArea } from '../kit/list-rows'

/** Receives the row's view, so that a menu can open beside it. */
export type OnRowLongPress = (row: View | null) => void

type Props = {
  /** Makes the whole row tappable, not just its title. */
  area?: { testID: 'row.press' | 'row.longpress'; onPress?: () => void }
  onLongPress?: OnRowLongPress
  art?: ReactNode
  title: ReactNode
  titleTap?: ControlTapProps
  /** Space between the title and the lines below. */
  gap?: number
  /** Rendered at the end of the row. */
  trailing?: ReactNode
  style?: StyleProp<ViewStyle>
  children?: ReactNode
}

/** The common layout of rows for items. */
export function PressableRow(props: Props) {
  const { area, onLongPress, art, title, titleTap, gap, trailing, style, children } = props
  const row = useRef<View>(null)
  const longPress = onLongPress && (() => onLongPress(row.current))
  const content = (
    <View style={[styles.row, style]}>
      {art}
      <Grow gap={gap}>
        {titleTap ? (
          <Tap
            {...titleTap}
            role="link"
            hitSlop={TITLE_SLOP}
            onLongPress={longPress ?? titleTap.onLongPress}
          >
            {title}
          </Tap>
        ) : (
          title
        )}
        {children}
      </Grow>
      <View>{trailing}</View>
    </View>
  )
  return (
    // `collapsable={false}`, because React Native removes pure container views on phones, and they
    // can't be measured then.
    <View ref={row} collapsable={false}>
      {area ? (
        <LongPressArea {...area} onLongPress={longPress}>
          {content}
        </LongPressArea>
      ) : (
        content
      )}
    </View>
  )
}

const TITLE_SLOP = { top: 12, bottom: 12 }

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12, paddingHorizontal: 16 },
})
