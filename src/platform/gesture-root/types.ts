import type { ComponentType } from 'react'
import type { ViewProps } from 'react-native'

/** Has to lie around all that is dragged, in each window. */
export type GestureRootView = ComponentType<ViewProps>
