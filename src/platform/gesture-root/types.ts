import type { ComponentType } from 'react'
import type { ViewProps } from 'react-native'

/** Must wrap everything that can be dragged, in each window. */
export type GestureRootView = ComponentType<ViewProps>
