import { View } from 'react-native'
import type { GestureRootView } from './types'

/** Browsers need none, and start sooner without the script for it. */
export const GestureRoot: GestureRootView = View
