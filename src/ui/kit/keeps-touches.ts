import type { ViewStyle } from 'react-native'

/**
 * For what follows a finger or is tapped fast. Browsers would scroll, zoom or select text, and take
 * the touch away for it.
 */
export const KEEPS_TOUCHES = { touchAction: 'none', userSelect: 'none' } as ViewStyle
