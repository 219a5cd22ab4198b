import type { ReactNode } from 'react'
import { View } from 'react-native'

/** Lets a text become narrower than it is long, for what stands beside it. */
export const Shrink = ({ children }: { children: ReactNode }) => (
  <View style={STYLE}>{children}</View>
)

const STYLE = { flexShrink: 1, minWidth: 0 }
