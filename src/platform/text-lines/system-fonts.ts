import type { TextLook } from './types'

/** The fonts that react-native-web uses for "System". */
const SYSTEM = '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif'

export const familyOf = (family: string): string => (family === 'System' ? SYSTEM : family)

/**
 * Returns a font's weight. The app's fonts have one each; system fonts, which draw the characters
 * missing from them, have several.
 */
export const weightOf = ({ fontFamily = '', fontWeight }: TextLook) =>
  fontWeight ?? (fontFamily.includes('Bold') ? '700' : '400')
