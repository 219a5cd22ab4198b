import { Platform, type ViewStyle } from 'react-native'

/** The style that paints CSS gradients behind a view. */
export const gradient = (css: string): ViewStyle =>
  // The phone knows `backgroundImage` only by its name of trial.
  (Platform.OS === 'web'
    ? { backgroundImage: css }
    : { experimental_backgroundImage: css }) as ViewStyle
