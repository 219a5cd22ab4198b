import { Platform, type ViewStyle } from 'react-native'

/** Returns the style that draws CSS gradients behind a view. */
export const gradient = (css: string): ViewStyle =>
  // React Native still has `backgroundImage` under an experimental name.
  (Platform.OS === 'web'
    ? { backgroundImage: css }
    : { experimental_backgroundImage: css }) as ViewStyle
