import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { type ControlTapProps, Tap } from '@/nav/tap'

type Props = {
  tap: ControlTapProps | null | undefined
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/** A `Tap` if there is an action, otherwise a plain box. */
export const MaybeTap = ({ tap, style, children }: Props) =>
  tap ? (
    <Tap {...tap} style={style}>
      {children}
    </Tap>
  ) : (
    <View style={style}>{children}</View>
  )
