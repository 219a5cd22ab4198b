import { type ReactNode, useRef } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Grow, LongPressArea } from '../kit/list-rows'

/** Gets the row, for a menu beside it. */
export type OnRowLongPress = (row: View | null) => void

type Props = {
  /** For a row that can be pressed all over, and not just on its title. */
  area?: { testID: 'row.press' | 'row.longpress'; onPress?: () => void }
  onLongPress?: OnRowLongPress
  art?: ReactNode
  title: ReactNode
  titleTap?: ControlTapProps
  /** Between the title and the lines below it. */
  gap?: number
  /** Stands at the right end. */
  trailing?: ReactNode
  style?: StyleProp<ViewStyle>
  children?: ReactNode
}

/** What the rows of items have in common. */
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
    // A view that only holds others can't be measured on the phone unless it is kept.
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
